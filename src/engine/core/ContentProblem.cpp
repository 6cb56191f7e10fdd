/*
 * Sends each problem either to the list set by Collect or, without one, to the log. The list
 * belongs to the caller, who must call Collect with null before it goes.
 */
#include "engine/core/ContentProblem.h"

#include "engine/core/Log.h"

namespace engine {

namespace {
std::vector<ContentProblem>* Collected = nullptr;
}

std::string ContentProblem::ToText() const {
    // With the file "a.json", a text "a.json:3: bad" stands alone.
    bool namesFile = File.empty() || Text.find(File + ":") != Text.npos;  // as the parser does, with the line
    return (namesFile ? "" : File + ": ") + (Node.empty() ? "" : Node + ": ") + Text;
}

void ContentProblem::Report(ContentProblem problem) {
    if (Collected) return Collected->push_back(std::move(problem));
    Log::ErrorOnce("{}", problem.ToText());
}
void ContentProblem::Collect(std::vector<ContentProblem>* into) { Collected = into; }
bool ContentProblem::IsCollecting() { return Collected; }

}  // namespace engine
