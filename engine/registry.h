// Handlers by number. Each registers itself in its own .cpp. If a number is registered twice, the program doesn't start.
#pragma once

template <class Handler>
class Registry {
 public:
  explicit Registry(std::string what) : what(std::move(what)) {}

  // Returns true, so that a file can write: static const bool known = requests().add(5, gameData);
  bool add(int number, Handler handler) {
    if (!handlers.emplace(number, std::move(handler)).second)
      throw std::runtime_error(what + " " + std::to_string(number) + " is registered twice");
    return true;
  }

  const Handler* find(int number) const {
    auto found = handlers.find(number);
    return found == handlers.end() ? nullptr : &found->second;
  }

 private:
  std::string what;
  std::unordered_map<int, Handler> handlers;
};

// Like the above, but without numbers: any file can append to the list.
//
//   using MapPlaces = Entries<MapPlace>;
//   const MapPlaces places{{"HallOfFame", openHall}};
template <class Entry>
struct Entries {
  Entries(std::initializer_list<Entry> more) { all().insert(all().end(), more); }

  static std::vector<Entry>& all() {
    static std::vector<Entry> entries;
    return entries;
  }
};
