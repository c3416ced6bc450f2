// The engine alone: each test begins with an empty tree, and sees what is logged.
#pragma once
#include <gtest/gtest.h>

#include "engine/loop.h"

struct EngineTest : testing::Test {
  std::vector<std::string> errors;
  void SetUp() override {
    logs::forgetOnce();
    logs::setSink([this](logs::Level, std::string_view text) { errors.emplace_back(text); });
  }
  void TearDown() override {
    Loop::reset();
    logs::setSink({});
  }
  static void run(int ticks) {
    while (ticks--) Loop::tick();
  }
};

// Here nothing may be logged that the test does not take away.
struct QuietEngineTest : EngineTest {
  void TearDown() override {
    EngineTest::TearDown();
    for (const auto& error : errors) ADD_FAILURE() << error;
  }
};
