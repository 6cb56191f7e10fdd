#pragma once
#include <functional>

// What outlives a test is put back after each one, so that tests pass in any order. Whoever adds such state adds
// its cleaning, beside the tests of its folder:
//   static const bool isServerTimePutBack = AfterEachTest([] { ... });
bool AfterEachTest(std::function<void()> putBack);

void CleanBetweenTests();  // once, from main
