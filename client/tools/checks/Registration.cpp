/*
 * Adds the enums, data structs and components of this folder to the type registry, one call for
 * each. Data types stand before the classes that hold them, such as ParticleRecord before
 * ParticleCheckReport. The engine headers above complete classes that the tools' own headers only
 * declare, such as Template for EffectQueue.
 */
#include "client/tools/checks/Registration.h"

#include "client/tools/checks/CopyFile2Local.h"
#include "client/tools/checks/DrewBoxColliderEditor.h"
#include "client/tools/checks/EffectQueue.h"
#include "client/tools/checks/LineTool.h"
#include "client/tools/checks/MouthEditor.h"
#include "client/tools/checks/ParticleCheckReport.h"
#include "client/tools/checks/ParticleTotal.h"
#include "client/tools/checks/ReferenceTool.h"
#include "client/tools/checks/TexturePostSetting.h"
#include "client/tools/checks/Visual.h"
#include "engine/animate/Animator.h"
#include "engine/asset/AssetKinds.h"
#include "engine/audio/AudioSource.h"
#include "engine/object/Node.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"

namespace client {

// A new tool needs a line here, and so do the structs and enums among its described fields.
void RegisterChecks(engine::Types& types) {
    types.Add<ParticleRecord>();
    types.Add<ParticleCheckReport>();
    types.Add<EffectQueue>();
    types.Add<ParticleTotal>();
    types.Add<ParticleCount>();
    types.Add<ReferenceTool>();
    // This enum and the next are used by the structs after them, which in turn make up the rules
    // in CopyFile2Local.
    types.Add<PathType>();
    types.Add<ExtensionType>();
    types.Add<PathTypeData>();
    types.Add<ExtensionData>();
    types.Add<CheckPathData>();
    types.Add<CopyFile2Local>();
    types.Add<TextureImporterFormatSimp>();
    types.Add<MaxSize>();
    types.Add<FormatSetting>();
    types.Add<TexturePostSetting>();
    types.Add<LineTool>();
    types.Add<DrewBoxColliderEditor>();
    types.Add<AnimatorActionData>();
    types.Add<MouthEditor>();
    types.Add<Visual>();
}

}  // namespace client
