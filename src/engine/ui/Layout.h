#pragma once
#include "engine/core/Component.h"

namespace engine {

struct Padding { float Left = 0, Right = 0, Top = 0, Bottom = 0; };
enum class ChildAlignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };

// Places its active children in their order. Runs before drawing, and at once on request.
class LayoutGroup : public Component {
public:
    Padding Paddings;
    ChildAlignment Alignment = ChildAlignment::TopLeft;
    void LayoutNow();
    virtual Vector2 PreferredSize() const = 0;
    virtual void Arrange() = 0;
};

class LineLayout : public LayoutGroup {
public:
    float Spacing = 0;
    bool SizesChildrenX = false, SizesChildrenY = false;  // else the children's own sizes count
    bool StretchX = false, StretchY = false;              // share out what is left over
};
class RowLayout : public LineLayout {
public:
    Vector2 PreferredSize() const override;
    void Arrange() override;
};
class ColumnLayout : public LineLayout {
public:
    Vector2 PreferredSize() const override;
    void Arrange() override;
};

class GridLayout : public LayoutGroup {
public:
    Vector2 Cell{100, 100};
    Vector2 Spacing{0, 0};
    int FixedColumns = 0, FixedRows = 0;  // 0: as many as fit
    Vector2 PreferredSize() const override;
    void Arrange() override;
};

// Gives its own rectangle the preferred size of what is on it.
class SizeFitter : public Component {
public:
    bool FitWidth = false, FitHeight = false;
};

class LayoutElement : public Component {
public:
    Vector2 Minimum{-1, -1}, Preferred{-1, -1}, Flexible{-1, -1};  // below 0: not said
    bool Ignored = false;
};

}  // namespace engine
