// What is on the screen, and what a finger can reach there.
#pragma once
#include "engine/geometry.h"
#include "engine/node.h"

void forEachVisible(Node node, const std::function<void(Node)>& step);
std::vector<Node> findVisible(std::string_view place);  // objects with this name or text
Vec2 middleOf(Node node);
bool isReachable(Node node);  // a tap on its middle would reach it
bool canBeTapped(Node node);
std::string pathOf(Node node);
void printTexts();
