#pragma once
#include <array>

#include "engine/core/Component.h"

namespace engine {

struct Padding {
    float Left = 0, Right = 0, Top = 0, Bottom = 0;
};
enum class ChildAlignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };

// Whatever takes part in layouts. Its public fields may be written at any time, so they are compared
// with the last ones before each picture.
class LayoutPart : public Component {
public:
    void OnEnabled() override;
    void OnDisabled() override;

protected:
    using Settings = std::array<float, 12>;
    virtual Settings Current() const = 0;

private:
    friend class LayoutPass;
    Settings _settled{};
};

// Places its active children in their order. Runs before drawing, and at once on request.
class LayoutGroup : public LayoutPart {
public:
    Padding Paddings;
    ChildAlignment Alignment = ChildAlignment::TopLeft;
    void LayoutNow();
    virtual Vector2 PreferredSize() const = 0;
    virtual void Arrange() = 0;
};

// Children side by side. Without "sizes children" their own sizes count; stretched, they share out
// what is left over, by their flexible sizes where they have some.
class LineLayout : public LayoutGroup {
public:
    float Spacing = 0;
    bool SizesChildrenX = false, SizesChildrenY = false;
    bool StretchX = false, StretchY = false;

    Vector2 PreferredSize() const override;
    void Arrange() override;

protected:
    explicit LineLayout(int along) : _along(along) {}
    Settings Current() const override;

private:
    void ArrangeAxis(int axis);
    int _along;  // 0 x, 1 y
};
class RowLayout : public LineLayout {
public:
    RowLayout() : LineLayout(0) {}
};
class ColumnLayout : public LineLayout {
public:
    ColumnLayout() : LineLayout(1) {}
};

// Equal cells, row by row.
class GridLayout : public LayoutGroup {
public:
    Vector2 Cell{100, 100};
    Vector2 Spacing{0, 0};
    int FixedColumns = 0, FixedRows = 0;  // 0: as many as fit

    Vector2 PreferredSize() const override;
    void Arrange() override;

protected:
    Settings Current() const override;

private:
    int Columns(int children) const;
};

// Gives its own rectangle the preferred size of what is on it.
class SizeFitter : public LayoutPart {
public:
    bool FitWidth = false, FitHeight = false;

protected:
    Settings Current() const override { return {float(FitWidth), float(FitHeight)}; }
};

// What one element asks of the layout above it.
class LayoutElement : public LayoutPart {
public:
    Vector2 Minimum{-1, -1}, Preferred{-1, -1}, Flexible{-1, -1};  // below 0: not said
    bool Ignored = false;

protected:
    Settings Current() const override {
        return {Minimum.x, Minimum.y, Preferred.x, Preferred.y, Flexible.x, Flexible.y, float(Ignored)};
    }
};

}  // namespace engine
