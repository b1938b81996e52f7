#pragma once
#include "engine/Signal.h"
#include "engine/widgets/Views.h"

// Nothing uses it yet.
//
// A label that takes another font when one is set for all of its kind.
class AutoChangeTextFont : public Component {
public:
    static void SetTextFont(TextFont font) {
        *_cachedFont = font;
        _autoChangeTextFontEvent->Raise();
    }
    void Awake() override {
        _autoChangeTextFontEvent->Connect(*this, [this] { RefreshFont(); });
        RefreshFont();
    }
    void RefreshFont() {
        const Ref<Label> _text = GetObject().Get<Label>();
        if (_text && *_cachedFont) _text->caption.style.font = **_cachedFont;
    }

private:
    inline static PerRun<std::optional<TextFont>> _cachedFont;
    inline static PerRun<Signal<>> _autoChangeTextFontEvent;
};
