#pragma once
#include <string>

// Stored with the player's settings as a number. The name is that of the language's file.
enum class LanguageCode {
    nul,
    eng,
    nu2,  // reserved
    fra,
    por,  // of Brazil
    spa,  // of Latin America
    rus,
    deu,
    ita,
    cmn_s,
    cmn_t,
    jpn,
    dan,
    dut,
    fin,
    nor,
    pol,
    por_eu,
    spa_eu,
    swe,
    tur,
    kor,
};

// A language that the player can choose.
struct AvailableLanguage {
    LanguageCode Code = LanguageCode::nul;
    std::string DisplayName;
};
