// Binds what a tap on an object does:
//
//   onClick(popup.find("BtnInfo"), [die] { explain(die); });
//   onClick(slot, sendtotalpacket, Totalpacket_type::changedicedeck, place, key);   a function and its first arguments
//
// The other arguments are 0, false, none or an empty text.
#pragma once
#include "engine/touch.h"

namespace ProcessButton {

using Action = std::function<void()>;

// Replaces all actions of a button. A tap also plays the click sound. Logs an error if the object can't be tapped.
void onClick(Node button, Action action);
void onSilentClick(Node button, Action action);  // the same without the click sound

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

// Adds an action after the existing ones, without a sound. An action with an identity is added only once.
void AddOnClickEvent(Node button, Action action, Actions::Identity identity = nullptr);

void OnButtonClickSoundPlay();

inline Vec2 tappedPlace;  // where the player last touched the screen, in world coordinates

}  // namespace ProcessButton
