#pragma once

#include <vector>

#include "engine/cinema/CameraBlend.h"
#include "engine/cinema/ViewSource.h"

namespace engine {

class VirtualCamera;

/// Shows virtual cameras one after the other and stays with the last one. It begins anew each time it is switched on.
/// The cameras mostly stand below it; they need not be active.
class CameraList : public ViewSource {
public:
    struct Entry {
        Ref<VirtualCamera> camera;
        /// How the one before turns into it. The first one needs none: there the brain blends.
        CameraBlend blend;
        /// In seconds, from the end of the blend on.
        float hold = 1;

        BOOST_DESCRIBE_CLASS(Entry, (), (camera, blend, hold), (), ())
    };

    std::vector<Entry> entries;

    CameraView View() const override;

protected:
    void OnEnable() override;

private:
    double mStart = 0;

    BOOST_DESCRIBE_CLASS(CameraList, (ViewSource), (entries), (), ())
};

}  // namespace engine
