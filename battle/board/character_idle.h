// A die in the idle battle behind the lobby: five in a row, without merging or special skills.
#pragma once
#include "battle/board/character.h"

class Character_Idle : public Character {
 public:
  static constexpr int places = 5;

  void SetCharacterData(bool isme, int tileIndex, const DieSpec& spec, bool isSound, bool reconnection) override;
  void CharacterReset() override;
  int64_t getdamage(Node target, int64_t basedamage, bool isCri) override;
  void actionbuffcheck4bay(int tile) override;
  void actionbuffCheck(bool isSound) override;

  void ready() override { ResetAttackSpeed(); }
  void update() override;
  void lateUpdate() override {}

 private:
  std::vector<Ref<Character>> neighbours(int tile) const;
};
