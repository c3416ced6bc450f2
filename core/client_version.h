// What this build of the game is, as servers and patches compare it.
#pragma once

namespace ClientVersion {

constexpr const char* PackageVersion = "1.0.26";

inline std::string storePage;  // where the device's store offers the game

}  // namespace ClientVersion
