// Containers for the account: arrays whose fields have names, and maps that keep the order of insertion.
#pragma once

// An array indexed by an enumeration, up to its `max`, or by numbers. Throws if the index is out of range.
template <class Name, class Value>
class Fields {
 public:
  Value& operator[](Name name) { return values_.at(size_t(name)); }
  const Value& operator[](Name name) const { return values_.at(size_t(name)); }
  Value& operator[](int index) { return values_.at(size_t(index)); }
  const Value& operator[](int index) const { return values_.at(size_t(index)); }
  static constexpr size_t size() { return size_t(Name::max); }
  auto begin() const { return values_.begin(); }
  auto end() const { return values_.end(); }

 private:
  std::array<Value, size_t(Name::max)> values_{};
};

// A map that iterates in the order of insertion.
template <class Key, class Value>
class OrderedMap {
 public:
  using Entry = std::pair<Key, Value>;

  Value* find(const Key& key) {
    const auto at = std::ranges::find(entries_, key, &Entry::first);
    return at == entries_.end() ? nullptr : &at->second;
  }
  const Value* find(const Key& key) const { return const_cast<OrderedMap*>(this)->find(key); }
  bool contains(const Key& key) const { return find(key); }
  Value& operator[](const Key& key) {
    if (Value* value = find(key)) return *value;
    return entries_.emplace_back(key, Value()).second;
  }
  void erase(const Key& key) {
    std::erase_if(entries_, [&](const Entry& entry) { return entry.first == key; });
  }
  void clear() { entries_.clear(); }
  size_t size() const { return entries_.size(); }
  bool empty() const { return entries_.empty(); }
  auto begin() { return entries_.begin(); }
  auto end() { return entries_.end(); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }

 private:
  std::vector<Entry> entries_;
};
