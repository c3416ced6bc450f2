// The central manager: it loads data and account, keeps the connections and hands on what arrives.
#pragma once

namespace GameManager {

void ReceiveDataTCP(std::string_view messages);   // a batch of messages that take effect now

}  // namespace GameManager
