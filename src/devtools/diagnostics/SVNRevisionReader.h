#pragma once
#include "engine/ui/RichTextLabel.h"
#include "foundation/Engine.h"

// The revision that the game was built from, as tools/revision.cmake has written it down.
class SVNRevisionReader {
public:
    static std::string FetchSVNRevision();         // for display
    static std::string LoadSVNRevisionFromFile();  // empty when there is none
};

// Writes it into the label of its object.
class RevisionLabel : public Component {
public:
    void OnStart() override { Get<RichTextLabel>()->SetText(SVNRevisionReader::FetchSVNRevision()); }
};
