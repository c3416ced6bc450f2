// All kinds of dice, and their families: a kind and its awakened form share most rules.
#pragma once

// Numbered as in content/tables/dice_kinds.tsv, which also has the names that players see. The awakened form of kinds 29 to
// 50 has a number 22 higher; that of kind 77 is 78.
// clang-format off
enum class dicekind {
  /*  0 */ none, firelizard, electric_eel, falcon, witch_toad,
  /*  5 */ ice_troll, ancient_warrior, crazy_gunner, straight, skunky,
  /* 10 */ sp_supply, elf_commander, thorn_fairy, Ku_Hulin, wargoods,
  /* 15 */ praying_priest, mimic, elf_archer, reaper, portal,
  /* 20 */ photo_cannon, doppelganger, spores, thor, bloody,
  /* 25 */ liz, yamamoto, tungguri, Eizik, dragon,
  /* 30 */ stunky, sphinx, joker, Hadver, hell_reaper,
  /* 35 */ shield_knight, ice_queen, space_matter, summoner, archon,
  /* 40 */ assassin, chain_sicker, narserd, spreader, wind_spirit,
  /* 45 */ chabaky, dark_elf, Kenji, gods_tears, jegallyang,
  /* 50 */ moti, awake_dragon, awake_stunky, awake_sphinx, awake_joker,
  /* 55 */ awake_Hadver, awake_hell_reaper, awake_shield_knight, awake_ice_queen, awake_space_matter,
  /* 60 */ awake_summoner, awake_archon, awake_assassin, awake_chain_sicker, awake_narserd,
  /* 65 */ awake_spreader, awake_wind_spirit, awake_chabaky, awake_dark_elf, awake_Kenji,
  /* 70 */ awake_gods_tears, awake_jegallyang, awake_moti, hella, balrog,
  /* 75 */ scream_hell, rete, siro, awake_siro, max,
};
// clang-format on

constexpr bool isFamily(dicekind kind, dicekind first) { return kind == first || int(kind) == int(first) + 22; }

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
constexpr bool isKenji(dicekind kind) { return isFamily(kind, dicekind::Kenji); }
constexpr bool isGodsTears(dicekind kind) { return isFamily(kind, dicekind::gods_tears); }
constexpr bool isSiro(dicekind kind) { return kind == dicekind::siro || kind == dicekind::awake_siro; }
constexpr bool isWildcard(dicekind kind) { return isJoker(kind) || isChabaky(kind); }  // can be dropped on any kind
constexpr bool laysMines(dicekind kind) { return isStunky(kind); }
constexpr bool laysFields(dicekind kind) { return isSphinx(kind) || isShieldKnight(kind); }
