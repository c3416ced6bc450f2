// A list of callbacks that run in order, for example on a click. run() works on a copy, so a callback may clear or refill
// the list, or destroy its owner. An exception ends only the callback that threw it.
#pragma once

class Actions {
 public:
  using Call = std::function<void()>;
  using Identity = void (*)();  // identifies a callback that may be in the list only once

  Actions() = default;
  Actions(const Actions&) {}  // a copy starts without callbacks; assignment copies them
  Actions& operator=(const Actions&) = default;

  void add(Call call, Identity identity = nullptr);  // does nothing if the identity is already in the list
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
