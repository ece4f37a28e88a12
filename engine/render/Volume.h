#pragma once

#include <boost/describe/members.hpp>
#include <boost/mp11/algorithm.hpp>
#include <cstdint>
#include <memory>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/math/Space.h"
#include "engine/object/Component.h"
#include "engine/object/Roster.h"
#include "engine/object/ValueType.h"

namespace engine {

/// A value of a volume component, and whether it overrides volumes of lower priority.
class VolumeParameterBase {
public:
    virtual ~VolumeParameterBase() = default;
    bool overrideState = false;

    /// Goes from its value towards that of another parameter of the same kind.
    virtual void Blend(const VolumeParameterBase& other, float weight) = 0;
    virtual void CopyValue(const VolumeParameterBase& other) = 0;
    virtual const ValueType& Type() const = 0;
    virtual void* Address() = 0;
};

template <class T>
class VolumeParameter : public VolumeParameterBase {
public:
    T value;

    explicit VolumeParameter(T value = {}, bool overridden = false) : value(value) { overrideState = overridden; }
    void Override(T wanted) {
        value = wanted;
        overrideState = true;
    }

    /// Numbers, vectors and colours blend; everything else changes at once.
    void Blend(const VolumeParameterBase& other, float weight) override {
        const T& wanted = static_cast<const VolumeParameter&>(other).value;
        if constexpr (requires { Lerp(value, wanted, weight); } && !std::is_integral_v<T> && !std::is_enum_v<T>)
            value = Lerp(value, wanted, weight);
        else if (weight > 0)
            value = wanted;
    }
    void CopyValue(const VolumeParameterBase& other) override {
        value = static_cast<const VolumeParameter&>(other).value;
    }
    const ValueType& Type() const override { return ValueTypeOf<T>(); }
    void* Address() override { return &value; }
};

/// A number that stays between two others.
class ClampedParameter : public VolumeParameter<float> {
public:
    ClampedParameter(float value, float least, float most, bool overridden = false)
        : VolumeParameter(value, overridden), least(least), most(most) {}
    void Override(float wanted) { VolumeParameter::Override(std::min(std::max(wanted, least), most)); }

    const float least, most;
};

/// Euler angles that blend as a rotation.
class EulerParameter : public VolumeParameter<glm::vec3> {
public:
    using VolumeParameter::VolumeParameter;
    void Blend(const VolumeParameterBase& other, float weight) override;
};

struct NamedParameter {
    std::string_view name;
    VolumeParameterBase* parameter;
};

/// The settings of one effect. A class of its own lists its parameters in its BOOST_DESCRIBE line and derives from
/// VolumeComponentOf<itself>.
class VolumeComponent : public Asset {
public:
    bool active = true;

    virtual std::vector<NamedParameter> Parameters() = 0;
    virtual std::shared_ptr<VolumeComponent> Copy() const = 0;
    void SetAllOverrides(bool overridden);

private:
    BOOST_DESCRIBE_CLASS(VolumeComponent, (Asset), (active), (), ())
};

template <class T>
class VolumeComponentOf : public VolumeComponent {
public:
    std::vector<NamedParameter> Parameters() override {
        using namespace boost::describe;
        std::vector<NamedParameter> all;
        boost::mp11::mp_for_each<describe_members<T, mod_public>>([&](auto member) {
            if constexpr (requires(T & self) { static_cast<VolumeParameterBase*>(&(self.*member.pointer)); })
                all.push_back({member.name, &(static_cast<T*>(this)->*member.pointer)});
        });
        return all;
    }
    std::shared_ptr<VolumeComponent> Copy() const override { return std::make_shared<T>(static_cast<const T&>(*this)); }
};

/// At most one component of each class.
class VolumeProfile : public Asset {
public:
    std::vector<std::shared_ptr<VolumeComponent>> components;

    std::shared_ptr<VolumeComponent> Find(std::type_index type) const;
    template <class T>
    std::shared_ptr<T> Find() const {
        return std::static_pointer_cast<T>(Find(typeid(T)));
    }
    /// Adds one unless there is one; it overrides all or nothing. The type is that of a registered component.
    std::shared_ptr<VolumeComponent> Add(std::type_index type, bool overrides = false);
    template <class T>
    std::shared_ptr<T> Add(bool overrides = false) {
        return std::static_pointer_cast<T>(Add(typeid(T), overrides));
    }
    /// A copy that shares no components with this one.
    std::shared_ptr<VolumeProfile> Copy() const;
};

/// Gives its profile to the cameras that see its layer, everywhere or in a box.
class Volume : public Component {
public:
    /// Reaches everywhere, and not only cameras inside of its box.
    bool isGlobal = true;
    /// Of the box around the node, in the node's own space.
    glm::vec3 size{1};
    /// How far outside of the box it has faded to nothing.
    float blendDistance = 0;
    /// Higher ones come last and win.
    float priority = 0;
    float weight = 1;
    std::shared_ptr<VolumeProfile> sharedProfile;

    /// A copy of the shared profile, made at the first call, or a new one.
    const std::shared_ptr<VolumeProfile>& Profile();
    void SetProfile(std::shared_ptr<VolumeProfile> profile) { mProfile = std::move(profile); }
    bool HasOwnProfile() const { return mProfile != nullptr; }
    /// Its own profile, else the shared one; may be missing.
    const std::shared_ptr<VolumeProfile>& ShownProfile() const { return mProfile ? mProfile : sharedProfile; }
    /// How much it counts at some place, 0 to 1.
    float WeightAt(glm::vec3 place) const;

    static Roster<Volume>& All();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Roster<Volume>;
    std::shared_ptr<VolumeProfile> mProfile;
    int mRosterPlace = -1;

    BOOST_DESCRIBE_CLASS(Volume, (Component), (isGlobal, size, blendDistance, priority, weight, sharedProfile), (), ())
};

/// The blend of all volumes: one component of each class that any of them has or that was asked for.
class VolumeStack {
public:
    static VolumeStack& Current();

    /// Blends anew for a camera at that place, which sees volumes on the layers of the mask.
    void Update(glm::vec3 position, std::uint32_t layerMask);
    template <class T>
    T& Get() {
        return static_cast<T&>(Get(typeid(T)));
    }
    VolumeComponent& Get(std::type_index type);

    /// Enabled volumes with a weight, in the order in which they blend: by priority, and the older ones first.
    static std::vector<Volume*> Seen(std::uint32_t layerMask);

private:
    struct Row {
        std::type_index type;
        std::shared_ptr<VolumeComponent> blended;
        std::shared_ptr<VolumeComponent> defaults;
        /// Their parameters, which every camera walks over.
        std::vector<NamedParameter> values, standard;
    };
    Row& Find(std::type_index type);

    std::vector<Row> mRows;
};

}  // namespace engine
