#pragma once
#include "presentation/localization/TranslationSystem.h"
#include "simulation/run/GameResult.h"

// The time of a run, with its unit where no colon tells it.
inline std::string ResultTimeText(float time) {
    const std::string text = GameResult::GetResultTime(time);
    return text.find(':') == text.npos ? text + TranslationSystem::Instance().GetString("Common_Second") : text;
}
