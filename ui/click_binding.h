// What a tap does:
//
//   onClick(popup.find("BtnInfo"), [die] { explain(die); });
//   onClick(slot, sendtotalpacket, Totalpacket_type::changedicedeck, place, key);   an operation and its first values
//
// Values left out arrive as 0, false, none or an empty text.
#pragma once
#include "engine/touch.h"

namespace ProcessButton {

using Action = std::function<void()>;

// This and nothing else any more, with the sound of a button. A button that is missing is logged.
void onClick(Node button, Action action);
void onSilentClick(Node button, Action action);  // it has a sound of its own, or none

template <class... Parameters, class... Values>
  requires(sizeof...(Values) <= sizeof...(Parameters))
void onClick(Node button, void (*operation)(Parameters...), Values&&... values) {
  using Text = std::string;
  std::tuple<
      std::conditional_t<std::is_same_v<std::decay_t<Parameters>, std::string_view>, Text, std::decay_t<Parameters>>...>
      all;
  [&]<size_t... i>(std::index_sequence<i...>) {
    ((std::get<i>(all) = std::forward<Values>(values)), ...);
  }(std::index_sequence_for<Values...>());
  onClick(button, [operation, all] { std::apply(operation, all); });
}

// This too, after what the tap does already, and without a sound of its own. What has an identity is added only once.
void AddOnClickEvent(Node button, Action action, Actions::Identity identity = nullptr);

void OnButtonClickSoundPlay();

inline Vec2 tappedPlace;  // of the world: where the player has touched the screen last

}  // namespace ProcessButton
