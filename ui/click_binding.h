// What happens on a click: an operation, bound as itself, with values for its first parameters.
//
//   AddOnClickEvent(popup.find("BtnClose"), destroyobj, popup);
//   AddOnClickEvent(slot, sendtotalpacket, Totalpacket_type::changedicedeck, "1", "2");
//
// Values left out arrive as 0, false, none or an empty text.
#pragma once
#include "engine/touch.h"

namespace ProcessButton {

namespace click_detail {

template <class T>
using Kept = std::conditional_t<std::is_same_v<std::decay_t<T>, std::string_view>, std::string, std::decay_t<T>>;

Ref<TouchArea> touchOf(Node button);  // a button that isn't one is logged

}  // namespace click_detail

// An operation stands in a button's list only once: the first binding stays. Exactly three values replace the list.
template <class... Parameters, class... Values>
  requires(sizeof...(Values) <= sizeof...(Parameters))
void AddOnClickEvent(Node button, void (*operation)(Parameters...), Values&&... values) {
  const auto touch = click_detail::touchOf(button);
  if (!touch) return;
  std::tuple<click_detail::Kept<Parameters>...> all;
  [&]<size_t... i>(std::index_sequence<i...>) {
    ((std::get<i>(all) = std::forward<Values>(values)), ...);
  }(std::index_sequence_for<Values...>());
  if (sizeof...(Values) == 3) touch->clicks.clear();
  touch->clicks.add([operation, all] { std::apply(operation, all); }, reinterpret_cast<Actions::Identity>(operation));
}

// A tap does this, with a button's sound, and nothing else any more.
void onClick(Node button, std::function<void()> action);

void OnButtonClickSoundPlay();

}  // namespace ProcessButton
