// What this build of the game is, as servers and patches compare it.
#pragma once

namespace ClientVersion {

enum class PatchMode { Local, DownLoad };
enum class ServerState { Local, Dev, Alpha, Test, LiveTest, ios_inspection };

inline PatchMode PatchState = PatchMode::DownLoad;
constexpr ServerState ConnetState = ServerState::Test;
constexpr const char* PackageVersion = "1.0.26";
constexpr int VersionCode = 26;
constexpr int ServerVersion = 10;

inline std::string storePage;  // where the device's store offers the game

}  // namespace ClientVersion
