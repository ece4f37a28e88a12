/*
 * Hands the inspector's components, the material data and a demo class to the type registry it is
 * given. Nested types are added with their dotted name written out, the others without a name.
 * Nothing is kept here between calls.
 */
#include "client/inspector/Registration.h"

#include "client/inspector/ColorViewer.h"
#include "client/inspector/DemoClass.h"
#include "client/inspector/MaterialViewer.h"
#include "client/inspector/RuntimeHierarchy.h"
#include "client/inspector/TextureViewer.h"

namespace client {

void RegisterInspector(engine::Types& types) {
    types.Add<RuntimeHierarchy>();
    types.Add<ColorViewer>();
    types.Add<TextureViewer>();
    types.Add<MaterialViewer>();
    types.Add<MaterialData::PropertyType>("MaterialData.PropertyType");
    types.Add<MaterialData::PropertyData>("MaterialData.PropertyData");
    types.Add<MaterialData>();
    types.Add<DemoClass::AEnum>("DemoClass.AEnum");
    types.Add<DemoClass::SubStructure>("DemoClass.SubStructure");
    types.Add<DemoClass::SubClass>("DemoClass.SubClass");
    types.Add<DemoClass>();
}

}  // namespace client
