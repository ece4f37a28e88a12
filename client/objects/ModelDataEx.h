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
    /// Null before CreateView; the model in it may still be on its way.
    ModelViewEx* View() const { return mModelView.get(); }
    /// The name of the model that shall be seen.
    const std::string& ModelName() const;

    /// Changes the size over `seconds`; a scale of 0 stands for the one that it was made with. Without a time it
    /// changes at once, and a gradual change that still runs goes on.
    void SetScale(float scale, float seconds);
    /// Sets the size at once, also that of a model that has just come.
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
    /// Lets models that come from now on keep their own shaders; the present one stays as it is.
    void RevertShader() { mLooks->shader.clear(); }
    /// Null while the models have their own.
    std::shared_ptr<engine::Shader> GetNowShader() const { return mMaterials->GetNowShader(); }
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
    /// Called when the object's own model has come, or the one that it turned into while that was loading.
    Action mLoaded;
    /// Whether the model on its way calls mLoaded when it comes.
    bool mIsAwaited = false;
    /// The model that is seen in place of the object's own; empty for none.
    std::string nowModelPath;

    /// The goal of the last gradual change.
    float mScale = 0;
    float mCurrentScale = 0;
    float mSetScaleTime = 0, mSetScaleTick = 0, mSetScaleSpeed = 0;

    std::shared_ptr<ModelLooks> mLooks = std::make_shared<ModelLooks>();
    /// Materials of the model that is there now, else of the next one.
    std::shared_ptr<ModelMaterials> mMaterials = std::make_shared<ModelMaterials>(mLooks);
};

}  // namespace client
