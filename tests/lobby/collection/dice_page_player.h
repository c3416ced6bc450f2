// A player on the dice page, with an account on a real local server.
#pragma once
#include "engine/touch.h"
#include "lobby/collection/dice_page.h"
#include "server/accounts.h"
#include "tests/net/online.h"
#include "ui/requests.h"
#include "ui/screens.h"
#include "wire/requests.h"

struct DicePagePlayer : Online {
  // Signs in, lets `prepareAccount` change the stored account, and opens the dice page.
  void open(const std::function<void(server::Account&)>& prepareAccount) {
    ASSERT_TRUE(signIn());
    const std::string address = server->address(), url = server->url();
    server.reset();
    {
      server::Accounts accounts(std::filesystem::temp_directory_path() /
                                testing::UnitTest::GetInstance()->current_test_info()->name() / "accounts.db");
      auto account = accounts.load(FileManager::id).value();
      account[server::Number::card] = 1;  // shows when the changed account has arrived
      prepareAccount(account);
      accounts.save(account);
    }
    startServer(address, parseInt(url.substr(url.rfind(':') + 1)));
    using namespace ProcessButton;
    sendInBackground(Totalpacket_type::checkPeriodDice);
    ASSERT_TRUE(runUntil([] { return playerinfo::Data_int[playerinfo::ST_characterdata_int::card] == 1; }));
    ChangeUI(UI_STATE::dicesetting);
    run(0.5f);
    faults.clear();  // the new server may refuse a connection before the game has received its new key
  }
  static Node page() { return GameManager::dicePage(); }
  static Node cards() { return page().find("DiceInfomation/Scroll/Grid/CurrentDice/Grid"); }
  static Node cardOf(const std::string& name) {
    for (const Node card : cards().children())
      if (card.textOf("Label (1)") == name) return card;
    return {};
  }
  void tap(Node button) {
    ASSERT_TRUE(button && button.visible());
    button.get<TouchArea>()->click();
    run(0.4f);
  }
  static int64_t gold() { return playerinfo::Data_int[playerinfo::ST_characterdata_int::money]; }
  static std::string field(int key, playerinfo::ST_Inventory_Dice field) { return playerinfo::GetInventoryDice(key, field); }
};
