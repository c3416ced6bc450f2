// Signs players in: as a guest, whose account only works on this device, or with an account at another company, which works
// on every device.
#pragma once
#include "engine/platform.h"
#include "engine/routine.h"
#include "engine/state.h"

namespace FirebaseAuthManager {

enum class SignInMethod { None, Anonymous, GooglePlayService, Facebook, Twitter, Apple, Google };
using FCLoginResult = identity::Outcome;

SignInMethod lastMethod();  // the method used last on this device; None if the player must choose
bool hasGuest();            // true if there is a guest on this device who can sign in again

//   co_await signInWith(SignInMethod::Google);
//   if (firebaseAuthResult == FCLoginResult::success) ...
Routine signInWith(SignInMethod method);
Routine Link(SignInMethod method);  // links the guest's account to the player's account at the company
inline PerRun<FCLoginResult> firebaseAuthResult;
inline PerRun<bool> isCompanyWindowOpen;  // true while the company's own window is open

void SignOut();  // a guest can sign in again and has the same account

std::string signatureFor(const std::string& server);  // opens the player's account on this server; never log it

}  // namespace FirebaseAuthManager
