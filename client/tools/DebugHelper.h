#pragma once

#include <string>

#include "client/resources/LoadTicket.h"
#include "engine/object/Component.h"

namespace client {

/// The developers' overlay: a button over the running game, which unfolds all that GmDeBug does. Its node also carries
/// the console and the inspector.
class DebugHelper : public engine::Component {
public:
    /// The node of the overlay, shown or hidden. Null until it is first needed.
    static inline engine::Ref<engine::Node> helperInstance;

    /// Shows the overlay. Does nothing outside of the debug mode.
    static void CreateDebugHelper();
    /// What testers have hidden shows again: without the overlay nobody could bring it back.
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
    // The size of a button on a screen of 2000 by 1000 pixels, until OnStart fits it to this one.
    float _widthValue = 300;
    float _heightValue = 80;
    LoadTicket mTemplate;

    BOOST_DESCRIBE_CLASS(DebugHelper, (Component), (), (), (m_bUseOtherFun, _widthValue, _heightValue))
};

}  // namespace client
