#pragma once
#include <string>
#include <vector>

namespace engine {

// What cannot be resolved in content. It is logged once, or collected by the content check.
struct ContentProblem {
    std::string File, Node, Text;
    auto operator<=>(const ContentProblem&) const = default;
    std::string ToText() const;  // "file: node: text"

    static void Report(ContentProblem problem);
    // Where problems go instead of the log; none: back to the log.
    static void Collect(std::vector<ContentProblem>* into);
    static bool IsCollecting();
};

}  // namespace engine
