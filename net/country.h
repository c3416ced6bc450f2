// The player's country. It decides the server and, at first, the language. The game looks it up once and stores it.
#pragma once

namespace NetworkManager {

// A web service that knows the player's country. It answers a GET request with JSON that has the country's code under `key`.
// The game asks the services in order. If none answers, it starts again some seconds later.
struct CountryService {
  std::string address, key;
};
void findCountry(std::vector<CountryService> services);

std::string country();  // the country's code; empty until it is known

}  // namespace NetworkManager
