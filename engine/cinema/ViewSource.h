#pragma once

#include <cstdint>

#include "engine/cinema/CameraView.h"
#include "engine/object/Component.h"

namespace engine {

/// Something that a brain can show: a virtual camera, or a list of them. Costs nothing while nobody shows it.
class ViewSource : public Component {
public:
    virtual CameraView View() const = 0;

    /// Of those that are switched on and stand on one of these layers, the one that was switched on last.
    static Ref<ViewSource> Newest(std::uint32_t layers);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    BOOST_DESCRIBE_CLASS(ViewSource, (Component), (), (), ())
};

}  // namespace engine
