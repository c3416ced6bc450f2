// Small services that many features call.
#pragma once
#include "engine/node.h"

namespace FileManager {
inline std::string id;  // of the signed-in user: part of the names of this player's preferences
}

namespace LocalLog {
void localLog(std::string_view message);  // a line in Log/log.txt, which starts anew when it is full
}

namespace Util {

std::string GetDataExist(std::string_view data, int index);  // item of a comma list, or nothing
std::string getdataparse(std::string_view data, int index, char separator);
bool CheckForbidenWord(std::string_view text);
bool CheckForbidenWordWithString(std::string_view text, std::string& banword);  // the first one found
std::string GetGoodsID(int dataIndex);                                          // whose amount stands at that place
std::string ToPrice(int64_t value);                                             // 1,000,000
std::string medalOf(int64_t grade);                                             // the picture of a player's class
std::string medalOf(std::string_view grade);

}  // namespace Util

namespace ProcessButton {
Vec2 CalculateCubicBezierPoint(float t, Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3);
}
