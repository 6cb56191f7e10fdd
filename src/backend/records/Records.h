#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/OrderedMap.h"

// What client and backend tell each other: plain records without behaviour. Times are milliseconds
// since 1970 on the server's clock. Each record's fields, with their JSON keys, stand once in the
// .cpp file beside it. A type that is registered in this folder is one whose JSON form the backend shares.
namespace Data {

using engine::OrderedMap;

// For records that managers and screens hold on to while the player's data change.
template <class T>
using Shared = std::shared_ptr<T>;

enum class CelebrationType { None = 0, Halloween = 1, Christmas = 2, Valentines = 3 };

}  // namespace Data
