// The version of this build. Servers and patches compare it with theirs.
#pragma once

namespace ClientVersion {

constexpr const char* PackageVersion = "1.0.26";

inline std::string storePage;  // the web address of the game in the device's app store

}  // namespace ClientVersion
