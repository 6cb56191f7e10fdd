#pragma once
#include <memory>

class GameResult;

// The rules of a run.
class BaseMode {
public:
    std::shared_ptr<GameResult> Result;
};
