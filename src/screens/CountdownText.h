#pragma once
#include "foundation/TimeHelper.h"
#include "presentation/localization/TranslationSystem.h"

// The time that is left, in its two largest units. It may be asked in every frame: the text is only put together
// when it reads differently.
class CountdownText {
public:
    const std::string& Of(int64_t seconds) {
        constexpr int64_t Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;
        const int64_t smallerUnit = seconds >= Day ? Hour : seconds >= Hour ? Minute : 1;
        const int64_t shown = seconds - seconds % smallerUnit;
        const LanguageCode language = TranslationSystem::Instance().Language();
        if (shown != _shown || language != _language) _text = TimeHelper::FormatTimeSeconds(double(shown));
        _shown = shown;
        _language = language;
        return _text;
    }
    // To a moment of the server's clock, in milliseconds since 1970. Nothing is shown as over before it is.
    const std::string& Until(int64_t moment) {
        const int64_t left = moment - TimeHelper::ToMilliseconds(TimeHelper::ServerTimeUpdated());
        return Of((std::max<int64_t>(left, 0) + 999) / 1000);
    }

private:
    int64_t _shown = 0;
    LanguageCode _language = LanguageCode::nul;
    std::string _text;
};
