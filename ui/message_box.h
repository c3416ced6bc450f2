// Message boxes and short notices.
#pragma once
#include "engine/state.h"
#include "windows.h"

namespace ProcessButton {

// The usual message box. While one is open, other messages are ignored. If there is an action, it must close the box itself.
inline Window messageBoxpopup{Lasts::screen};
void MessageBox(std::string_view title, std::string_view desc, Action action = {});
void MessageBox_TextKey(std::string_view titleKey, std::string_view descKey, Action action = {});
void ShowPatchMessageBox();  // tells of a new patch; OK leads to the title, which downloads it
void Onclick_close();
void DestroymessageBoxpopup();

// A short notice that disappears by itself. {0} in its text becomes the text of another key, or a value.
void SimpleMessageBox(std::string_view textKey, std::string_view textDescKey = "", std::string_view value = "");

// Takes keys or plain texts. If this box is already open, only its texts change.
void DiceMessageBox(std::string_view title, std::string_view desc);

void ShowHelpShortPopUp(std::string_view titleKey, std::string_view descKey);  // for buttons with a question mark

// Asks a question and runs the action on "yes". Replaces an open question of this kind, for example after a double tap.
Node CreateEventMessageBox(std::string_view titleKey, std::string_view dexcKey, Action buttonYesAction);

}  // namespace ProcessButton

// Boxes that come with the program, so they work before any download.
namespace CommonFunction {

using Action = std::function<void()>;

Node ShowMessagePopup(std::string_view Title, std::string_view Desc, Action ButtonAction);
Node ShowMessagePopup_TextKey(std::string_view titleKey, std::string_view descKey, Action ButtonAction);
Node ShowYesOrNoPopup(std::string_view Title, std::string_view Desc, Action YesAction, Action NoAction);
Node ShowYesOrNoPopup_TextKey(std::string_view titleKey, std::string_view descKey, Action YesAction, Action NoAction);

}  // namespace CommonFunction
