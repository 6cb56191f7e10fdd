#pragma once
#include <map>

#include "metagame/WordFilter.h"

// By the lists in "words" of the content. Whole words count, without regard to case; Chinese, Japanese
// and Thai are written without spaces, so there any part of the text does.
class LocalWordFilter final : public WordFilter {
public:
    std::vector<std::string> FindAll(const std::string& text, Lists lists) const override;
    std::string Replace(const std::string& text, std::span<const std::string> words) const override;
    bool Contains(const std::string& text, Lists lists) const override { return !FindAll(text, lists).empty(); }

private:
    const std::vector<std::string>& WordsOf(const std::string& list) const;
    mutable std::map<std::string, std::vector<std::string>> _lists;
};
