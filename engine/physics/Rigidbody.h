#pragma once

#include <boost/describe/enum.hpp>

#include "engine/object/Component.h"

namespace engine {

// Bodies keep what is set here; nothing moves them yet.

/// How a body moves between two fixed steps.
enum class BodyInterpolation { None, Interpolate, Extrapolate };
BOOST_DESCRIBE_ENUM(BodyInterpolation, None, Interpolate, Extrapolate)

class Rigidbody : public Component {
public:
    enum class Detection { Discrete, Continuous, ContinuousDynamic };
    BOOST_DESCRIBE_NESTED_ENUM(Detection, Discrete, Continuous, ContinuousDynamic)

    float mass = 1;
    float drag = 0;
    float angularDrag = 0.05f;
    bool useGravity = true;
    bool isKinematic = false;
    BodyInterpolation interpolation = BodyInterpolation::None;
    Detection collisionDetection = Detection::Discrete;
    /// Frozen axes: 2, 4 and 8 for its place along x, y and z; 16, 32 and 64 for turns about them.
    int constraints = 0;

private:
    BOOST_DESCRIBE_CLASS(Rigidbody, (Component),
                         (mass, drag, angularDrag, useGravity, isKinematic, interpolation, collisionDetection,
                          constraints),
                         (), ())
};

class Rigidbody2D : public Component {
public:
    enum class Type { Dynamic, Kinematic, Static };
    enum class Detection { Discrete, Continuous };
    enum class Sleep { Never, StartAwake, StartAsleep };
    BOOST_DESCRIBE_NESTED_ENUM(Type, Dynamic, Kinematic, Static)
    BOOST_DESCRIBE_NESTED_ENUM(Detection, Discrete, Continuous)
    BOOST_DESCRIBE_NESTED_ENUM(Sleep, Never, StartAwake, StartAsleep)

    Type bodyType = Type::Dynamic;
    bool simulated = true;
    /// The mass follows from the colliders.
    bool useAutoMass = false;
    float mass = 1;
    float drag = 0;
    float angularDrag = 0.05f;
    float gravityScale = 1;
    Detection collisionDetection = Detection::Discrete;
    Sleep sleepMode = Sleep::StartAwake;
    BodyInterpolation interpolation = BodyInterpolation::None;
    /// Frozen axes: 1 and 2 for its place along x and y, 4 for turns.
    int constraints = 0;

private:
    BOOST_DESCRIBE_CLASS(Rigidbody2D, (Component),
                         (bodyType, simulated, useAutoMass, mass, drag, angularDrag, gravityScale, collisionDetection,
                          sleepMode, interpolation, constraints),
                         (), ())
};

}  // namespace engine
