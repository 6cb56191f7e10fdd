#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/core/ContentProblem.h"
#include "engine/core/Registry.h"

namespace engine {

// Builds all that the content folder holds and lists what cannot be resolved.
class ContentCheck {
public:
    // Everything in one run, in the order of the files; empty when all is well.
    static std::vector<ContentProblem> Run();

    // What else must hold: the check hands each fault to ContentProblem::Report. Callable before main.
    static void Add(std::function<void()> check);

    // How names of one kind are looked up: fields marked as TextKey name a "text", as SoundPath a
    // "sound". The owner of the names says it once; callable before main.
    static void Register(std::string kind, std::function<bool(const std::string& name)> exists);
    // Reports the names in a marked member that do not exist. Does nothing outside of a check.
    static void CheckNames(const FieldMarks& marks, const ValueType& type, void* value,
                           const std::function<void(std::string)>& report);
};

}  // namespace engine
