/*
 * Declares the flat collider components as plain settings with defaults, and describes them
 * through Boost.Describe so that code can walk the fields by name. The base holds what the kinds
 * have in common, and each kind adds its own fields and names its base in the description, through
 * which the inherited ones are reached.
 */
#pragma once

#include <boost/describe/enum.hpp>
#include <memory>

#include "engine/math/Types.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"

namespace engine {

// Flat shapes keep what is set here; nothing hits them yet.

class Collider2D : public Component {
public:
    // Empty until set. Ownership is shared, so several colliders can point to one record.
    std::shared_ptr<DataRecord> material;
    bool isTrigger = false;
    bool usedByEffector = false;
    glm::vec2 offset{0};

    /// In the world. A kind without a size is a point.
    virtual Bounds WorldBounds() const;

private:
    // The lists name the bases, then the public, protected and private members. A field left out
    // still compiles, but code that walks the description does not see it.
    BOOST_DESCRIBE_CLASS(Collider2D, (Component), (material, isTrigger, usedByEffector, offset), (), ())
};

class BoxCollider2D : public Collider2D {
public:
    // Declared here and again in PolygonCollider2D, not in the base, so it cannot be read through
    // a plain Collider2D.
    bool usedByComposite = false;
    bool autoTiling = false;
    glm::vec2 size{1};
    float edgeRadius = 0;

private:
    BOOST_DESCRIBE_CLASS(BoxCollider2D, (Collider2D), (usedByComposite, autoTiling, size, edgeRadius), (), ())
};

class CircleCollider2D : public Collider2D {
public:
    float radius = 0.5f;

private:
    BOOST_DESCRIBE_CLASS(CircleCollider2D, (Collider2D), (radius), (), ())
};

class CapsuleCollider2D : public Collider2D {
public:
    // A new enumerator must also be added to the macro below, or its name is missing from the
    // description.
    enum class Direction { Vertical, Horizontal };
    BOOST_DESCRIBE_NESTED_ENUM(Direction, Vertical, Horizontal)

    glm::vec2 size{1, 2};
    // Independent of size: choosing Horizontal leaves the default of 1 by 2 as it is.
    Direction direction = Direction::Vertical;

private:
    BOOST_DESCRIBE_CLASS(CapsuleCollider2D, (Collider2D), (size, direction), (), ())
};

/// Joins the colliders below it that are used by a composite.
class CompositeCollider2D : public Collider2D {
public:
    enum class Geometry { Outlines, Polygons };
    enum class Generation { Synchronous, Manual };
    BOOST_DESCRIBE_NESTED_ENUM(Geometry, Outlines, Polygons)
    BOOST_DESCRIBE_NESTED_ENUM(Generation, Synchronous, Manual)

    Geometry geometryType = Geometry::Outlines;
    Generation generationType = Generation::Synchronous;
    float vertexDistance = 0.0005f;
    float edgeRadius = 0;

private:
    BOOST_DESCRIBE_CLASS(CompositeCollider2D, (Collider2D), (geometryType, generationType, vertexDistance, edgeRadius),
                         (), ())
};

class EdgeCollider2D : public Collider2D {
public:
    float edgeRadius = 0;

private:
    BOOST_DESCRIBE_CLASS(EdgeCollider2D, (Collider2D), (edgeRadius), (), ())
};

class PolygonCollider2D : public Collider2D {
public:
    bool usedByComposite = false;
    bool autoTiling = false;

private:
    BOOST_DESCRIBE_CLASS(PolygonCollider2D, (Collider2D), (usedByComposite, autoTiling), (), ())
};

}  // namespace engine
