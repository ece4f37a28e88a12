#pragma once

#include <string>

#include "client/resources/LoadTicket.h"
#include "engine/object/Component.h"

namespace client {

/// The developers' overlay: a button over the running game, which unfolds all that GmDeBug does. Its node also carries
/// the console and the inspector.
class DebugHelper : public engine::Component {
public:
    /// Once there was a reason to make it; hidden or shown.
    static inline engine::Ref<engine::Node> helperInstance;

    /// Only in debug mode.
    static void CreateDebugHelper();
    static void HideDebugHelper();
    /// "=1" or "=0"
    static std::string CheckButtonState(bool flag) { return flag ? "=1" : "=0"; }

protected:
    void OnStart() override;
    void OnGui() override;

private:
    void ShowButtons();

    /// The buttons are unfolded.
    bool m_bUseOtherFun = false;
    // Of a button on a screen of 2000 by 1000 pixels; from the start on, on this one.
    float _widthValue = 300;
    float _heightValue = 80;
    LoadTicket mTemplate;

    BOOST_DESCRIBE_CLASS(DebugHelper, (Component), (), (), (m_bUseOtherFun, _widthValue, _heightValue))
};

}  // namespace client
