#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "client/objects/ModelMaterials.h"

namespace client {

class ModelViewEx;
class ObjBaseEx;

enum class ModelState : std::int32_t { OnInit, Loading, LoadOver, WillDelte = 99 };

/// The data of an object's model that survives a change of the model: its name, its size and its look. The view is the
/// model that is there now.
class ModelDataEx {
public:
    using Action = std::function<void()>;

    explicit ModelDataEx(ObjBaseEx& owner) : mObj(owner) {}

    /// Loads the model, or leaves an empty place for it. `loaded` also comes when there is no such model.
    void CreateView(Action loaded, bool hasModel = true);
    void RemoveSelf();
    void Update();

    ObjBaseEx& Obj() const { return mObj; }
    ModelState State() const { return mModelState; }
    /// Nothing before CreateView; the model in it may still be on its way.
    ModelViewEx* View() const { return mModelView.get(); }
    /// The name of the model that shall be seen.
    const std::string& ModelName() const;

    /// Grows or shrinks in that time; 0 for the size that it was made with. At once without a time, and then a change
    /// that still runs goes on.
    void SetScale(float scale, float seconds);
    /// At once, also on a model that has just come.
    void ApplyScale(float scale);

    /// Shows another model, which stands still, until RemoveMorphModel.
    void MorphModel(const std::string& name);
    void RemoveMorphModel();
    bool IsMorpModel() const { return !nowModelPath.empty(); }

    /// Models of the main scene are touched only near their middle.
    void InitCollider();

    // Looks. They come back with each new model.

    /// A tint, which ends a shader from ChangeShader. `a` is its strength, 0 for none.
    void ChangeColor(int r, int g, int b, float a);
    bool IsChangeColor() const { return mLooks->tintStrength != 0; }
    engine::Color GetColor() const { return mLooks->tint; }
    void ChangeShader(const std::string& name);
    /// Models that come from now on have their own; the present one keeps what it has.
    void RevertShader() { mLooks->shader.clear(); }
    /// 0: a dark silhouette, else what it was.
    void CallChangeMaterail(int type);
    /// See ModelMaterials::Change.
    void ChangeObjMaterial(int state, const std::string& name);

private:
    void Load(Action loaded, bool hasModel = true);
    void RemoveView();

    ObjBaseEx& mObj;
    ModelState mModelState = ModelState::OnInit;
    std::shared_ptr<ModelViewEx> mModelView;
    /// Called when the first model has come.
    Action mLoaded;
    /// The model on its way is the one that they wait for.
    bool mIsAwaited = false;
    /// While there is one, the object's own model is not seen.
    std::string nowModelPath;

    /// Where the last change in time leads.
    float mScale = 0;
    float mCurrentScale = 0;
    float mSetScaleTime = 0, mSetScaleTick = 0, mSetScaleSpeed = 0;

    std::shared_ptr<ModelLooks> mLooks = std::make_shared<ModelLooks>();
    /// Of the model that is there now, else of the next one.
    std::shared_ptr<ModelMaterials> mMaterials = std::make_shared<ModelMaterials>(mLooks);
};

}  // namespace client
