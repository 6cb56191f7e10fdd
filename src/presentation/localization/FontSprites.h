#pragma once
#include <string>
#include <string_view>

// The small pictures that can stand in a text, in the order of content/fonts/pictures.json.
namespace FontSprites {

inline const std::string Ruvizaz = "<sprite=0>";
inline const std::string Rez = "<sprite=1>";
inline const std::string XP = "<sprite=2>";
inline const std::string DailyTicket = "<sprite=3>";
inline const std::string WeeklyTicket = "<sprite=4>";
inline const std::string TimeOrb = "<sprite=5>";
inline const std::string Lunsa = "<sprite=6>";
inline const std::string Torvek = "<sprite=7>";
inline const std::string MedalBronze = "<sprite=8>";
inline const std::string MedalSilver = "<sprite=9>";
inline const std::string MedalGold = "<sprite=10>";
inline const std::string YoutubePlay = "<sprite=11>";
inline const std::string Stopwatch = "<sprite=12>";
inline const std::string Magnet = "<sprite=13>";
inline const std::string Ghost = "<sprite=14>";
inline const std::string Nova = "<sprite=15>";

// A price or a gift: the picture and its number, which no line break parts.
std::string Amount(std::string_view picture, int64_t number);

// "[Rez]" and its kin become pictures; other brackets stay.
std::string ConvertTranslationSprites(std::string text);

}  // namespace FontSprites
