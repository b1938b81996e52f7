/*
 * Makes objects by name from code that was entered beforehand. Find looks among the exact names
 * first and then asks the families, and Make runs what it found on a new object. PrefabDB stands
 * on top: where Make gives nothing, it logs the name and puts a parcel in place, so its callers
 * get an object in either case.
 */
#include "ui/Templates.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Drawable.h"
#include "engine/Registry.h"
#include "engine/widgets/Views.h"

namespace {
const Registry<Templates::Build> builds{"templates"};
const PerRun<std::vector<std::function<Templates::Build(const std::string&)>>> families;
} // namespace

void Templates::Add(std::string name, Build build) {
    builds.Enter(std::move(name), std::move(build));
}
void Templates::AddFamily(std::function<Build(const std::string&)> find) {
    families->push_back(std::move(find));
}
Templates::Build Templates::Find(const std::string& name) {
    // Exact names come first, so a family can't replace one. Among families the first that gives a
    // function wins.
    if (const Build* build = builds.Find(name)) return *build;
    for (const auto& find : *families)
        if (Build build = find(name)) return build;
    return {};
}
bool Templates::Has(const std::string& name) {
    return builds.Find(name) || Find(name);
}
std::vector<std::string> Templates::Names() {
    std::vector<std::string> names;
    for (const auto& [name, build] : builds) names.push_back(name);
    return names;
}
Ref<Object> Templates::Make(const std::string& name, Object* parent) {
    const Build build = Find(name);
    if (!build) return {};
    // Declared outside the lambda, so that the catch below can reach an object whose building
    // broke off halfway.
    Ref<Object> made;
    try {
        // The build runs inside Instantiate, so the object is filled before the call returns.
        Scene::Instance().Instantiate([&]() -> Object& {
            made = Scene::Instance().Create(name, parent);
            build(*made);
            return *made;
        });
    } catch (...) {
        ReportError("The template " + name);
        if (made) Scene::Instance().DestroyNow(*made); // nobody wants half of it
    }
    return made;
}

const char* PrefabDB::GetTemporaryPrefab(const std::string& name) {
    const MatchObjectDefinition* definition = MatchObjectDefinition::GetDefinition(name);
    // Only 2 by 2 gets the large parcel. Other sizes, and names without a definition, go by the
    // ending of the name.
    if (definition && definition->WidthInTiles == 2 && definition->HeightInTiles == 2) return "Temporary_Object_2x2";
    return name.ends_with("_Dialog") ? "Temporary_Object_npc" : "Temporary_Object_1x1";
}
Object& PrefabDB::InstantiatePrefab(const std::string& name, Object* parent) {
    // A template that threw while building also gives nothing here, and gets a parcel like an
    // unknown name.
    if (const Ref<Object> made = Templates::Make(name, parent)) return *made;
    Log::Error(name.empty()
                   ? "Could not find a prefab  name IsNullOrEmpty !"
                   : "Could not find a prefab to load with the name [" + name + "], resource and ab bundles all not!");
    // Below a WidgetRoot the parcel must be a widget, 138 to each side. Elsewhere, and without a
    // parent, it is a plain object with a picture.
    if (parent && parent->GetInParents<WidgetRoot>())
        return Widget::Make<Sprite>(*parent, name, {138, 138}, GetTemporaryPrefab(name)).GetObject();
    Object& object = Scene::Instance().Create(name, parent);
    object.Add<Picture>().name = GetTemporaryPrefab(name);
    return object;
}
