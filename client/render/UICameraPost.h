#pragma once

#include "client/render/CustomForward.h"
#include "engine/widget/UIWidgetOffset.h"

namespace client {

/// Blurs what was drawn up to its widget, such as the scene behind a window.
class UICameraPost : public engine::UIWidgetOffset, public IInsertPost {
public:
    // Kept within their limits; the blur follows the data of the camera stack.
    float BlurRadius = 3;
    int Iteration = 3;
    float RTDownScaling = 4;

    bool IsActive(const engine::Camera& camera) const override;
    int Layer() const override;
    int LayeringOffset() const override { return 1; }
    /// Has no effect: windows count on the blur whatever they bind here.
    void SetBlurEnable(bool) {}

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    BOOST_DESCRIBE_CLASS(UICameraPost, (UIWidgetOffset), (BlurRadius, Iteration, RTDownScaling), (), ())
};

}  // namespace client
