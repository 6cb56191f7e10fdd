#pragma once
#include <functional>
#include <optional>

// A value that is made when it is first read. A maker that throws is asked again at the next reading.
template <class T>
class Lazy {
public:
    explicit Lazy(std::function<T()> getValue) : _getValue(std::move(getValue)) {}

    bool IsCached() const { return _value.has_value(); }
    T& Value() {
        if (!_value) _value.emplace(_getValue());
        return *_value;
    }

private:
    std::optional<T> _value;
    std::function<T()> _getValue;
};
