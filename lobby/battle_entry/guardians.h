// The guardians of the punitive war: what their equipment adds.
#pragma once

namespace ProcessButton {

int GetGuardianAddAbilityStat(int guardianId, int stat);   // 0 damage, 1 pause between shots, 2 critical

}  // namespace ProcessButton
