#pragma once
#include <algorithm>
#include <cstdint>
#include <limits>
#include <stdexcept>
#include <string>
#include <vector>

#include "foundation/Engine.h"

// A growing array that hands out its storage, for code that fills large lists of points and passes
// them on. The storage is longer than the list: spare slots hold T(), or what an earlier use left.
// A wrong index throws std::out_of_range.
template <class T>
class WArray {
public:
    enum class ResizeRules { Add, Multiply };

    WArray() = default;
    explicit WArray(int capacity) {
        Require(capacity >= 0, "capacity");
        _buffer.resize(size_t(capacity));
    }
    // Grows by `resizeValue` slots, or to that many times its size but by `resizeMaxAdd` slots at most.
    WArray(int capacity, ResizeRules resizeRule, int resizeValue, int resizeMaxAdd) {
        Require(capacity >= 0, "capacity");
        if (resizeRule == ResizeRules::Add) {
            Require(resizeValue > 0, "resizeValue: With 'Add' rule, value must be greater than 0");
        } else {
            Require(resizeValue > 1, "resizeValue: With 'Multiply' rule, value must be greater than 1");
            Require(resizeMaxAdd > 0, "resizeMaxAdd: With 'Multiply' rule, value must be greater than 0");
        }
        _buffer.resize(size_t(capacity));
        _resizeRule = resizeRule, _resizeValue = resizeValue, _resizeMaxAdd = resizeMaxAdd;
    }

    int Count() const { return _count; }
    int Capacity() const { return int(_buffer.size()); }
    std::vector<T>& Buffer() { return _buffer; }  // all slots
    const std::vector<T>& Buffer() const { return _buffer; }
    // Any slot of the storage, also a spare one.
    T& operator[](int index) { return _buffer.at(size_t(index)); }
    const T& operator[](int index) const { return _buffer.at(size_t(index)); }

    auto begin() { return _buffer.begin(); }
    auto end() { return _buffer.begin() + _count; }
    auto begin() const { return _buffer.begin(); }
    auto end() const { return _buffer.begin() + _count; }

    void Add(T value) {  // by value: it may be one of our own
        if (_count == Capacity()) Reallocate(GetNextSize(_count));
        _buffer[size_t(_count++)] = std::move(value);
    }
    // Lengthens the list up to the index.
    void Set(T value, int index) {
        Require(index >= 0, "index");
        if (index >= Capacity()) Reallocate(GetNextSize(int64_t(index) + 1));
        _buffer[size_t(index)] = std::move(value);
        _count = std::max(_count, index + 1);
    }
    void Set(int index) { Set(T(), index); }
    template <class Range>
    void AddRange(const Range& values) {
        std::vector<T> added(std::begin(values), std::end(values));  // they may be our own
        for (T& value : added) Add(std::move(value));
    }
    void AddRange(const WArray& values) {
        int count = _count, added = values._count;
        Grow(int64_t(count) + added);
        values.CopyTo(*this, count);
        _count = count + added;
    }

    void RemoveLast() {
        if (_count > 0) _buffer[size_t(--_count)] = T();
    }
    bool Remove(const T& item) {
        auto found = std::find(begin(), end(), item);
        if (found == end()) return false;
        RemoveAt(int(found - begin()));
        return true;
    }
    void RemoveAt(int index) {
        Require(index >= 0 && index < _count, "index");
        std::move(begin() + index + 1, end(), begin() + index);
        RemoveLast();
    }
    void Clear(bool destroyBuffer = false, bool clearData = true) {
        if (destroyBuffer)
            _buffer = {};
        else if (clearData)
            std::fill(_buffer.begin(), _buffer.end(), T());
        _count = 0;
    }

    // Grows by the rule until it fits, or cuts to exactly this size.
    void SetCapacity(int size) {
        if (size < 0) return;
        if (size > Capacity()) return Grow(size);
        Reallocate(size);
        _count = std::min(_count, size);
    }
    void Resize(int size) {
        Require(size >= 0, "size");
        Grow(size);
        _count = size;
    }

    bool Contains(const T& item) const { return std::find(begin(), end(), item) != end(); }
    // Into slots that exist; the other's count stays.
    void CopyTo(WArray& other, int index) const {
        Require(index >= 0 && int64_t(index) + _count <= other.Capacity(), "index");
        std::copy(begin(), end(), other.begin() + index);
    }

private:
    static constexpr int64_t Most = std::numeric_limits<int32_t>::max();

    static void Require(bool isRight, const char* message) {
        if (!isRight) throw std::out_of_range(message);
    }
    int64_t GetNextSize(int64_t size) const {
        int64_t added = _resizeRule == ResizeRules::Add ? _resizeValue
                                                        : std::min<int64_t>(size * _resizeValue - size, _resizeMaxAdd);
        return std::max<int64_t>(size + added, 1);
    }
    void Grow(int64_t size) {
        int64_t next = Capacity();
        while (next < size) next = GetNextSize(next);
        if (next != Capacity()) Reallocate(next);
    }
    void Reallocate(int64_t size) {
        if (size > Most) throw std::length_error("an array longer than its counter reaches");
        _buffer.resize(size_t(size));
    }

    std::vector<T> _buffer;
    int32_t _count = 0;
    ResizeRules _resizeRule = ResizeRules::Multiply;
    int32_t _resizeValue = 2;
    int32_t _resizeMaxAdd = int32_t(Most);
};
