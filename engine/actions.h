// An ordered list of what happens on a click, a change, an end. It runs a copy of itself: what it calls may clear it,
// refill it, or destroy its owner. An error ends only that entry.
#pragma once

class Actions {
 public:
  using Call = std::function<void()>;
  using Identity = void (*)();  // the operation that is bound, where one may stand in the list only once

  Actions() = default;
  Actions(const Actions&) {}  // a copied object begins without listeners; assignment copies them
  Actions& operator=(const Actions&) = default;

  void add(Call call, Identity identity = nullptr);  // keeps an earlier one with the same identity
  void set(Call call) {
    clear();
    add(std::move(call));
  }
  void clear() { entries_.clear(); }
  bool has(Identity identity) const;
  bool empty() const { return entries_.empty(); }
  size_t size() const { return entries_.size(); }
  void run() const;

 private:
  struct Entry {
    Call call;
    Identity identity;
  };
  std::vector<Entry> entries_;
};
