#pragma once
#include <map>
#include <memory>

#include "engine/data/Json.h"
#include "foundation/Engine.h"

// Settings of a placed object, by keys that belong to its kind. Besides numbers, flags and texts it
// holds whole records, which stay shared: a curve's path is the very record that lies here.
class AdditionalData : public ValueMap {
public:
    // The record or list under this key; none when there is none, or one of another type.
    template <class T>
    std::shared_ptr<T> Shared(const std::string& key) {
        return std::static_pointer_cast<T>(Shared(key, TypeOf<T>()));
    }
    template <class T>
    void Share(const std::string& key, std::shared_ptr<T> record) {
        Set(key, nullptr);
        _shared[key] = {std::move(record), &TypeOf<T>()};
    }
    void Set(const std::string& key, JsonTree value);
    void Remove(const std::string& key);

private:
    friend struct engine::JsonForm<AdditionalData>;
    struct Record {
        std::shared_ptr<void> Value;
        const ValueType* Type = nullptr;
    };
    std::shared_ptr<void> Shared(const std::string& key, const ValueType& type);

    std::map<std::string, Record> _shared;  // their entries among the values are empty
};

template <>
struct engine::JsonForm<AdditionalData> {
    static constexpr bool Exists = true;
    static void Write(const AdditionalData&, JsonTree&);
    static void Read(const JsonTree&, AdditionalData&);
};
