// Who plays: a guest, whose account stays on this device, or the owner of an account at another company, who finds theirs
// on every device.
#pragma once
#include "engine/platform.h"
#include "engine/routine.h"
#include "engine/state.h"

namespace FirebaseAuthManager {

enum class SignInMethod { None, Anonymous, GooglePlayService, Facebook, Twitter, Apple, Google };
using FCLoginResult = identity::Outcome;

SignInMethod lastMethod();  // the one that the player chose on this device; None: they have yet to choose
bool hasGuest();            // somebody has played here as a guest, and can go on

//   co_await SignIn(SignInMethod::Google);
//   if (firebaseAuthResult == FCLoginResult::success) ...
Routine SignIn(SignInMethod method);
Routine Link(SignInMethod method);  // the guest's account goes with the company's from now on
inline PerRun<FCLoginResult> firebaseAuthResult;
inline PerRun<bool> companyAsks;  // the player, in a window of its own

void SignOut();  // a guest who signs in here again finds the same account

std::string signatureFor(const std::string& server);  // opens the player's account there: never to be logged

}  // namespace FirebaseAuthManager
