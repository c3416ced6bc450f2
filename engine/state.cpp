#include "state.h"

namespace {

struct Reset {
  Lifetime lifetime;
  std::function<void()> call;
};

std::vector<Reset>& resets() {
  static std::vector<Reset> resets;
  return resets;
}

}  // namespace

void onReset(Lifetime lifetime, std::function<void()> reset) { resets().push_back({lifetime, std::move(reset)}); }

void resetState(Lifetime ends) {
  for (const Reset& reset : resets())
    if (reset.lifetime <= ends) reset.call();
}
