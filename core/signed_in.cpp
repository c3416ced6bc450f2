#include "signed_in.h"

#include "engine/preferences.h"
#include "playerinfo.h"

std::string FileManager::ofThisAccount(const std::string& name) {
  const std::string player = name + id,
                    account = player + playerinfo::Data_string[wire::ST_characterdata_string::createtime];
  preferences::rename(player, account);  // earlier games kept it for whichever server came next
  return account;
}
