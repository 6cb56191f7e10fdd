#pragma once
#include <span>
#include <string>
#include <vector>

#include "platform/Service.h"

// Finds bad words by named lists: a language's lower-case English name, or "_global". No list named
// means all of them.
class WordFilter : public Service<WordFilter> {
public:
    using Lists = std::span<const std::string>;

    virtual ~WordFilter() = default;
    virtual std::vector<std::string> FindAll(const std::string& text, Lists lists) const = 0;
    virtual std::string Replace(const std::string& text, std::span<const std::string> words) const = 0;
    virtual bool Contains(const std::string& text, Lists lists) const = 0;
};
