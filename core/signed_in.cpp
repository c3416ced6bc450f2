#include "signed_in.h"

#include "engine/preferences.h"
#include "playerinfo.h"

std::string FileManager::perAccount(const std::string& name) {
  const std::string player = name + id,
                    account = player + playerinfo::Data_string[wire::ST_characterdata_string::createtime];
  preferences::rename(player, account);  // older versions of the game stored it without the account
  return account;
}
