#pragma once

#include <boost/describe/class.hpp>

#include "engine/object/Component.h"

namespace client {

/// Hosts routines, so that all of them can be stopped at once.
class CoroutineProxy : public engine::Component {
    BOOST_DESCRIBE_CLASS(CoroutineProxy, (Component), (), (), ())
};

/// Hosts of the presentation's routines, from the start-up scene.
class CoroutineMgr : public engine::Component {
public:
    static inline engine::Ref<CoroutineMgr> Instance;

    /// For fights and models: stopped when all objects go.
    engine::Ref<engine::Component> Obj;
    engine::Ref<engine::Component> ObjNet;

protected:
    void OnCreate() override { Instance = this; }
    void OnDestroy() override {
        if (Instance == *this) Instance = nullptr;
    }

private:
    BOOST_DESCRIBE_CLASS(CoroutineMgr, (Component), (Obj, ObjNet), (), ())
};

}  // namespace client
