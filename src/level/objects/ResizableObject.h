#pragma once
#include "level/objects/LevelObject.h"

// A placed object with a width and a height of its own.
class ResizableObject : public LevelObject {
public:
    bool FreeResize = true;  // else in steps of MinSize
    Vector2 DefaultSize{100, 100};
    Vector2 MinSize{0, 0}, MaxSize{10000, 10000};

    Vector2 Size() const { return _size; }
    void SetSize(Vector2 size);  // within the limits
    void ValidateSize();         // to whole steps
    // The base sizes the placement box.
    virtual void OnSizeChanged();

    void OnWake() override;
    void InitializeSync(bool inPlayMode) override;
    void Save() override;

private:
    Vector2 _size{0, 0};
};
