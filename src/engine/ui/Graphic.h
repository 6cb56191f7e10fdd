#pragma once
#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "engine/render/Assets.h"
#include "engine/render/Renderers.h"
#include "engine/ui/Rectangle.h"

namespace engine {

class DrawList;

// A drawable element. Its picture is its colour times its tint: animations write the one, buttons
// the other.
class Graphic : public Component {
public:
    const Color& GetColor() const { return _color; }
    void SetColor(Color);
    float Alpha() const { return _color.A; }
    void SetAlpha(float alpha) { SetColor(_color.WithAlpha(alpha)); }
    Color Tint() const;
    // In real time. A new fade replaces a running one.
    void FadeTint(Color to, float seconds);
    bool ReceivesPointer = true;
    std::shared_ptr<engine::Material> Material;

    engine::Rectangle& Rectangle() const { return *Node().Rectangle(); }
    virtual Vector2 PreferredSize() const { return {0, 0}; }
    virtual void Draw(DrawList& list) = 0;

protected:
    // The look changed and must be built anew before the next picture.
    void Changed() { _changed = true; }
    bool _changed = true;

private:
    REFLECTS(Graphic);
    Color _color = White;
    Color _tintFrom = White, _tintTo = White;
    double _fadeStart = 0;
    float _fadeSeconds = 0;
};

enum class ImageType { Simple, Sliced, Tiled, Filled };
enum class FillMethod { Horizontal, Vertical, Radial90, Radial180, Radial360 };

class Image : public Graphic {
public:
    const std::shared_ptr<engine::Sprite>& Sprite() const { return _sprite; }  // none: a plain rectangle
    void SetSprite(std::shared_ptr<engine::Sprite>);
    ImageType Type() const { return _type; }
    void SetType(ImageType);
    FillMethod Fill() const { return _fill; }
    void SetFill(FillMethod);
    int FillOrigin() const { return _fillOrigin; }  // horizontal: 0 left; vertical: 0 bottom; radial: bottom, right, top, left
    void SetFillOrigin(int);
    bool FillClockwise() const { return _fillClockwise; }
    void SetFillClockwise(bool);
    float FillAmount() const { return _fillAmount; }  // 0 to 1
    void SetFillAmount(float);
    bool KeepsAspect() const { return _keepsAspect; }
    void SetKeepsAspect(bool);
    void SetNativeSize();  // one canvas unit per unit of art

    Vector2 PreferredSize() const override;
    void Draw(DrawList& list) override;

private:
    REFLECTS(Image);
    std::shared_ptr<engine::Sprite> _sprite;
    ImageType _type = ImageType::Simple;
    FillMethod _fill = FillMethod::Horizontal;
    int _fillOrigin = 0;
    bool _fillClockwise = true;
    float _fillAmount = 1;
    bool _keepsAspect = false;
};

}  // namespace engine
