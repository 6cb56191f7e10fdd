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
    std::shared_ptr<engine::Material> Material;  // none: plain sprites

    engine::Rectangle& Rectangle() const { return engine::Rectangle::Of(Node()); }
    virtual Vector2 PreferredSize() const { return {0, 0}; }
    virtual Vector2 PreferredSize(float /*maxWidth*/) const { return PreferredSize(); }

    // What it will draw, if that is read from a file.
    virtual const Texture* Picture() const { return nullptr; }
    // Called only when the look has changed; the canvas keeps the triangles. The list stands in the
    // element's own frame, with its material and with the tint that goes on top of GetColor.
    virtual void Draw(DrawList& list) = 0;
    // Asked before each picture, for looks that also depend on what can change unseen.
    virtual bool IsChanged() const { return _changed; }

    void OnEnabled() override;
    void OnDisabled() override;
    void OnLoaded() override { Changed(); }

protected:
    // The content changed, and perhaps its preferred size: it is drawn anew, and layouts settle.
    void Changed();
    // Only the colours did.
    void Recolored() { _changed = true; }

private:
    REFLECTS(Graphic);
    friend class CanvasPicture;
    friend class engine::Rectangle;
    bool _changed = true;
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
    // Drawn in place of the sprite until it is taken back with none: how a control shows its state.
    void ShowInstead(std::shared_ptr<engine::Sprite>);
    ImageType Type() const { return _type; }
    void SetType(ImageType);
    FillMethod Fill() const { return _fill; }
    void SetFill(FillMethod);
    // Where filling begins. Horizontal: 0 left, 1 right; vertical: 0 bottom, 1 top; a quarter turn about
    // a corner: from the lower left counter-clockwise; half and full turns: bottom, right, top, left.
    int FillOrigin() const { return _fillOrigin; }
    void SetFillOrigin(int);
    bool FillClockwise() const { return _fillClockwise; }
    void SetFillClockwise(bool);
    float FillAmount() const { return _fillAmount; }  // 0 to 1
    void SetFillAmount(float);
    bool KeepsAspect() const { return _keepsAspect; }
    void SetKeepsAspect(bool);
    void SetNativeSize();  // one canvas unit per unit of art

    Vector2 PreferredSize() const override;
    const Texture* Picture() const override { return Shown() ? Shown()->Texture.get() : nullptr; }
    void Draw(DrawList& list) override;

private:
    REFLECTS(Image);
    template <class T>
    void Write(T& value, T to);
    const engine::Sprite* Shown() const { return _instead ? _instead.get() : _sprite.get(); }
    Rect Place() const;
    void DrawFilled(DrawList& list, Rect place) const;
    std::shared_ptr<engine::Sprite> _sprite, _instead;
    ImageType _type = ImageType::Simple;
    FillMethod _fill = FillMethod::Horizontal;
    int _fillOrigin = 0;
    bool _fillClockwise = true;
    float _fillAmount = 1;
    bool _keepsAspect = false;
};

}  // namespace engine
