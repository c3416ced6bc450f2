#include "actions.h"

#include "tree.h"

bool Actions::has(Identity identity) const {
  return identity && std::ranges::any_of(entries_, [&](const Entry& entry) { return entry.identity == identity; });
}

void Actions::add(Call call, Identity identity) {
  if (!has(identity)) entries_.push_back({std::move(call), identity});
}

void Actions::run() const {
  const std::vector<Entry> now = entries_;
  for (const Entry& entry : now) guarded("running", "an action", entry.call);
}
