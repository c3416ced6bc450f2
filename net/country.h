// In which country the player is: it chooses the server and, at first, the language. It is looked up once and remembered.
#pragma once

namespace NetworkManager {

// Who tells, asked in this order: each answers a GET with JSON that has the code under its key. Without an answer all are
// asked again some seconds later.
struct CountryService {
  std::string address, key;
};
void findCountry(std::vector<CountryService> services);

std::string country();  // its code; empty: not known yet

}  // namespace NetworkManager
