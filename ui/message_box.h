// Boxes that tell the player something.
#pragma once
#include "engine/state.h"
#include "windows.h"

namespace ProcessButton {

// The general box, one at a time: while it is open, further ones are dropped. With an action, that closes it.
inline Window messageBoxpopup{Lasts::screen};
void MessageBox(std::string_view title, std::string_view desc, Action action = {});
void MessageBox_TextKey(std::string_view titleKey, std::string_view descKey, Action action = {});
void ShowPatchMessageBox();  // a new version waits: leads to the title, where it is downloaded
void Onclick_close();
void DestroymessageBoxpopup();

// A short notice that goes by itself: the text of a key, with another key's text or a value in its place {0}.
void SimpleMessageBox(std::string_view textKey, std::string_view textDescKey = "", std::string_view value = "");

// Keys or plain texts; shown again, it changes its text.
void DiceMessageBox(std::string_view title, std::string_view desc);

void ShowHelpShortPopUp(std::string_view titleKey, std::string_view descKey);  // what a button with a question mark explains

// A question with an answer of its own; it takes the place of one that nobody has answered, as after a double tap.
Node CreateEventMessageBox(std::string_view titleKey, std::string_view dexcKey, Action buttonYesAction);

}  // namespace ProcessButton

// Boxes that are part of the program itself: they work before anything was downloaded.
namespace CommonFunction {

using Action = std::function<void()>;

Node ShowMessagePopup(std::string_view Title, std::string_view Desc, Action ButtonAction);
Node ShowMessagePopup_TextKey(std::string_view titleKey, std::string_view descKey, Action ButtonAction);
Node ShowYesOrNoPopup(std::string_view Title, std::string_view Desc, Action YesAction, Action NoAction);
Node ShowYesOrNoPopup_TextKey(std::string_view titleKey, std::string_view descKey, Action YesAction, Action NoAction);

}  // namespace CommonFunction
