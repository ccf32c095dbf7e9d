/*
 * Loads and checks templates and builds their objects. LoadAsset keeps the plan that ReadTemplate
 * makes, and Instantiate hands it to a TemplateInstance, whose constructor does the whole
 * building. It goes in passes: objects and components first, then the settings, then
 * FinishReading, and the root becomes active last. Check does the same building under an inactive
 * object and then removes the result.
 */
#include "engine/data/Template.h"

#include "engine/data/FormatError.h"
#include "engine/data/TemplateReader.h"
#include "engine/math/Quaternion.h"

namespace Engine {
namespace {

using Place = TemplatePlan::Place;
using Setting = TemplatePlan::Setting;

// Needed just while it builds: the scene objects outlive it, so the result of root() can be handed
// on. Its objects and components have the same indices as plan.objects, which is how a Place finds
// them.
class TemplateInstance {
public:
    TemplateInstance(const TemplatePlan& templatePlan, SceneObject* parent) : plan(templatePlan) {
        // Nothing is created as long as the root is inactive.
        objects.push_back(&SceneObject::Create(plan.objects.front().name, parent));
        root().SetActive(false);
        try {
            // A setting can point at any object or component of the tree, so all of them must
            // exist before the first Apply.
            for (const TemplatePlan::Object& object : plan.objects) Make(object);
            for (size_t i = 0; i < plan.objects.size(); ++i)
                for (size_t j = 0; j < plan.objects[i].components.size(); ++j)
                    Apply(plan.objects[i].components[j].settings, components[i][j].address);
            for (size_t i = 0; i < plan.objects.size(); ++i)
                for (size_t j = 0; j < plan.objects[i].components.size(); ++j)
                    plan.objects[i].components[j].type->FinishReading(components[i][j].address);
        } catch (...) {
            // The other objects hang under the root, so removing it takes the half-built tree away
            // before the error goes on.
            root().RemoveNow();
            throw;
        }
        if (plan.objects.front().active) root().SetActive(true);
    }

    SceneObject& root() const { return *objects.front(); }

private:
    // Fields are set through the address of the component's own class. Its Component part may lie
    // elsewhere in the object, so both are kept.
    struct Made {
        Component* component;
        void* address;  // of the object as its own class
    };

    // Parents stand before their children in the plan, so the parent's entry is there already. The
    // root has parent -1 and was made by the constructor; objects.back() is then the root.
    void Make(const TemplatePlan::Object& planned) {
        if (planned.parent >= 0) {
            objects.push_back(
                &SceneObject::Create(planned.name, objects[static_cast<size_t>(planned.parent)]));
            objects.back()->SetActive(planned.active);
        }
        SceneObject& object = *objects.back();
        if (planned.layer) object.layer = *planned.layer;
        object.transform.SetLocalPosition(planned.position);
        object.transform.SetLocalRotation(FromEulerAngles(planned.rotation));
        object.transform.SetLocalScale(planned.scale);

        // Entered even for an object without components, or the indices of later objects would be
        // off.
        auto& made = components.emplace_back();
        for (const TemplatePlan::Component& component : planned.components) {
            void* address = component.type->Create();
            made.push_back(
                {static_cast<Component*>(component.type->Cast(address, typeid(Component))), address});
            object.Adopt(std::unique_ptr<Component>(made.back().component));
            if (!component.isEnabled) made.back().component->SetEnabled(false);
        }
    }

    void Apply(const std::vector<Setting>& settings, void* record) const {
        for (const Setting& setting : settings)
            setting.field->Set(record, [&](void* value) { Apply(setting, value); });
    }

    void Apply(const Setting& setting, void* value) const {
        const Type& type = setting.field->type();
        if (setting.handler) {
            const Made& target = At(setting.targets.front());
            static_cast<const EventType&>(type).Add(value, *target.component, target.address,
                                                    *setting.handler);
        } else if (!setting.targets.empty()) {
            Fill(type, value, setting.targets, [&](const Type& element, void* reference, Place target) {
                static_cast<const ReferenceType&>(element).Set(reference, RemovableAt(target));
            });
        } else if (!setting.records.empty()) {
            Fill(type, value, setting.records, [&](const Type& element, void* record, const auto& settings) {
                // A record is finished as soon as its own fields are set; components wait for the
                // last pass in the constructor.
                Apply(settings, record);
                static_cast<const RecordType&>(element).FinishReading(record);
            });
        } else {
            // The reader has tried such texts with AssetUse::Find; here the assets are really
            // loaded.
            SetFromText(type, setting.text, value, AssetUse::Load);
        }
    }

    // Gives a list, or a single value, what a function makes of each source.
    template <class Sources, class Function>
    static void Fill(const Type& type, void* value, const Sources& sources, const Function& function) {
        // Callers pass at least one source. A single value takes the last one; a list is replaced
        // whole, so three targets become its elements 0, 1 and 2.
        if (type.kind != Type::Kind::List) return function(type, value, sources.back());
        const auto& list = static_cast<const ListType&>(type);
        list.Replace(value, [&](void* fresh) {
            for (size_t i = 0; i < sources.size(); ++i)
                list.Append(fresh, i, [&](void* element) { function(list.element(), element, sources[i]); });
        });
    }

    const Made& At(Place place) const {
        return components[static_cast<size_t>(place.object)][static_cast<size_t>(place.component)];
    }
    Removable& RemovableAt(Place place) const {
        if (place.component < 0) return *objects[static_cast<size_t>(place.object)];
        return *At(place).component;
    }

    const TemplatePlan& plan;
    std::vector<SceneObject*> objects;
    std::vector<std::vector<Made>> components;  // by object
};

}  // namespace

std::vector<Template::Fault> Template::Check(const std::string& file) {
    std::vector<Fault> faults;
    const TemplatePlan plan = ReadTemplate(file, faults);
    // A plan with faults may have no objects at all, and TemplateInstance needs a first one.
    if (!faults.empty()) return faults;
    // What only the components themselves can tell, they tell when they are made.
    SceneObject& nowhere = SceneObject::Create("Check");
    nowhere.SetActive(false);
    try {
        TemplateInstance(plan, &nowhere);
    } catch (const FormatError& error) {
        faults.push_back({file, 1, error.what()});
    }
    nowhere.RemoveNow();
    return faults;
}

std::shared_ptr<Template> Template::LoadAsset(const std::string& file) {
    std::vector<Fault> faults;
    TemplatePlan plan = ReadTemplate(file, faults);
    std::string message;
    for (const Fault& fault : faults)
        message +=
            (message.empty() ? "" : "\n") + fault.file + ":" + std::to_string(fault.line) + ": " + fault.text;
    if (!message.empty()) throw FormatError(message);
    return std::make_shared<Template>(std::make_shared<TemplatePlan>(std::move(plan)));
}

SceneObject& Template::Instantiate(SceneObject* parent) const {
    return TemplateInstance(*plan, parent).root();
}

}  // namespace Engine
