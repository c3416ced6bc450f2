// Families of dice: a kind and its awakened form share most rules.
#pragma once
#include "battle/board/character.h"

// An awakened kind is numbered 22 above its first form, so a first form numbered 5 would match 5
// and 27. Inserting or moving enum entries without keeping this distance breaks the families
// below.
constexpr bool isFamily(dicekind kind, dicekind first) { return kind == first || int(kind) == int(first) + 22; }

// The second argument must be the first form. With an awakened kind there, the plain die would no
// longer match.
constexpr bool isDragon(dicekind kind) { return isFamily(kind, dicekind::dragon); }
constexpr bool isStunky(dicekind kind) { return isFamily(kind, dicekind::stunky); }
constexpr bool isSphinx(dicekind kind) { return isFamily(kind, dicekind::sphinx); }
constexpr bool isJoker(dicekind kind) { return isFamily(kind, dicekind::joker); }
constexpr bool isHadver(dicekind kind) { return isFamily(kind, dicekind::Hadver); }
constexpr bool isReaper(dicekind kind) { return isFamily(kind, dicekind::hell_reaper); }
constexpr bool isShieldKnight(dicekind kind) { return isFamily(kind, dicekind::shield_knight); }
constexpr bool isIceQueen(dicekind kind) { return isFamily(kind, dicekind::ice_queen); }
constexpr bool isSpaceMatter(dicekind kind) { return isFamily(kind, dicekind::space_matter); }
constexpr bool isSummoner(dicekind kind) { return isFamily(kind, dicekind::summoner); }
constexpr bool isArchon(dicekind kind) { return isFamily(kind, dicekind::archon); }
constexpr bool isAssassin(dicekind kind) { return isFamily(kind, dicekind::assassin); }
constexpr bool isChain(dicekind kind) { return isFamily(kind, dicekind::chain_sicker); }
constexpr bool isNarserd(dicekind kind) { return isFamily(kind, dicekind::narserd); }
constexpr bool isSpreader(dicekind kind) { return isFamily(kind, dicekind::spreader); }
constexpr bool isWindSpirit(dicekind kind) { return isFamily(kind, dicekind::wind_spirit); }
constexpr bool isChabaky(dicekind kind) { return isFamily(kind, dicekind::chabaky); }
// player::showCount takes this test as a function pointer, as it does isSiro, so both must keep
// the same signature.
constexpr bool isKenji(dicekind kind) { return isFamily(kind, dicekind::Kenji); }
constexpr bool isGodsTears(dicekind kind) { return isFamily(kind, dicekind::gods_tears); }
// Both forms are named here, so this family doesn't depend on the distance of 22.
constexpr bool isSiro(dicekind kind) { return kind == dicekind::siro || kind == dicekind::awake_siro; }
constexpr bool laysMines(dicekind kind) { return isStunky(kind); }
// Two families share this ability; callers that ask for it need not list them.
constexpr bool laysFields(dicekind kind) { return isSphinx(kind) || isShieldKnight(kind); }
