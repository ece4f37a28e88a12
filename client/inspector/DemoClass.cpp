/*
 * Marks properties for the inspector to draw, and has test methods that log or hand a fresh object
 * to the hierarchies in the world.
 */
#include "client/inspector/DemoClass.h"

#include "client/inspector/RuntimeHierarchy.h"
#include "engine/base/Log.h"
#include "engine/object/World.h"

namespace client {

using namespace engine;

void DemoClass::DescribeProperties(PropertyList<DemoClass>& list) {
    // Without a setter here, drawSet stays false and the inspector writes nothing back.
    list.Add<&DemoClass::ReadonlyProperty>("ReadonlyProperty").isDrawn = true;
    list.Add<&DemoClass::SetProperty, &DemoClass::SetSetProperty>("SetProperty").isDrawn = true;
    list.Add<&DemoClass::GetSubStructure, &DemoClass::SetGetSubStructure>("GetSubStructure");
}

void DemoClass::TestMethod() {
    LogInfo("test method!");
}

void DemoClass::TestPublicMethod() {
    LogInfo("test public method!");
}

void DemoClass::DemoAddProperty() {
    const Ref<Node> node = NewNode("DemoClass");
    const auto demo = node->Add<DemoClass>();
    // With no RuntimeHierarchy in the world this does nothing, though the node is still made.
    for (const auto inspector : World::Current().FindAll<RuntimeHierarchy>())
        inspector->AddProperty(node, demo, "intValue");
}

}  // namespace client
