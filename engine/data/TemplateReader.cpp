/*
 * Parses the XML of a template into a plan and gathers faults with their lines instead of stopping
 * at the first wrong name. Read drives the passes: style names are replaced, EnterObject gives
 * objects and components their Place, ReadObject walks the tree again to turn attributes and inner
 * elements into settings, and Bind fills Refs from ids. The passes share plan, places and ids, and
 * each builds on what the earlier ones entered. A Place holds indices, not pointers, because the
 * vectors still grow while it is kept.
 */
#include "engine/data/TemplateReader.h"

#include "engine/core/Files.h"
#include "engine/data/FormatError.h"
#include "engine/data/Style.h"

#include <algorithm>
#include <cctype>
#include <cstring>
#include <filesystem>
#include <map>

#include <pugixml.hpp>

namespace Engine {
namespace {

using Place = TemplatePlan::Place;
using Setting = TemplatePlan::Setting;

// First all objects and components are entered, then their attributes are read, which may refer to any of
// them.
class TemplateReader {
public:
    // The text is read through the member file, so file must stay declared before text. All
    // reading happens in this constructor; afterwards plan and faults can be taken.
    explicit TemplateReader(const std::string& templateFile) : file(templateFile), text(ReadFile(file)) {
        Read();
    }

    TemplatePlan plan;
    std::vector<Template::Fault> faults;

private:
    static constexpr std::string_view objectElement = "Object";

    // A template that includes itself would never end.
    static inline std::vector<std::string> filesInWork;
    // Keeps a file on the list shared by all readers while its elements are entered, also when an
    // exception ends that. If A includes B and B includes A, a second reader for A finds A listed
    // and reports a fault instead of including again.
    struct Working {
        explicit Working(const std::string& file) { filesInWork.push_back(file); }
        ~Working() { filesInWork.pop_back(); }
    };

    // Once an attribute has named the id, isUsed is set, and Bind no longer insists on a Ref
    // around it.
    struct Id {
        pugi::xml_attribute attribute;
        Place place;
        bool isUsed = false;
    };

    void Read() {
        // The parser writes into this copy, while text keeps the line ends that AddFault counts.
        // Names of nodes and attributes point into the copy, so faults can be placed only until
        // Read ends.
        std::string buffer = text;  // is taken apart where it stands, so that addresses in it tell lines
        bufferStart = buffer.data();
        pugi::xml_document document;
        const auto result = document.load_buffer_inplace(buffer.data(), buffer.size(), pugi::parse_default,
                                                         pugi::encoding_utf8);
        const pugi::xml_node root = document.document_element();
        if (!result) return AddFault(bufferStart + result.offset, result.description());
        if (root.name() != objectElement) return AddFault(root.name(), "a template begins with an Object");

        // Comes before the elements are entered, so that name, id and template can hold style
        // names too.
        ReplaceNames(root);
        if (std::ranges::count(filesInWork, file))
            return AddFault(root.name(), "the template includes itself");
        {
            const Working working(file);
            EnterObject(root, -1);
        }
        // Set before ReadObject, so that a name attribute of the root still overrides it. A root
        // that began with a template has brought a name along.
        if (plan.objects.front().name.empty()) plan.objects.front().name = std::filesystem::path(file).stem();
        ReadObject(root);
        // Bound after all attributes are read: only then is isUsed settled, and ids that an
        // attribute listed stand first in a list.
        for (Id& id : ids) Bind(id);
        // Faults come up pass by pass; this puts them in the order of the file and keeps their
        // order within a line.
        std::ranges::stable_sort(faults, {}, &Template::Fault::line);
    }

    // Puts the values of the style in the places of their names: "$sun" becomes "#FFC92B".
    void ReplaceNames(pugi::xml_node node) {
        for (pugi::xml_attribute attribute : node.attributes()) {
            std::string value = attribute.value();
            // In "2 $sun" the sign is at 2 and the name is "sun", so 4 characters are replaced. A
            // sign with no name or with a digit behind it stays as it is, as in "$5".
            for (size_t sign = value.find('$'); sign != value.npos; sign = value.find('$', sign + 1)) {
                const auto end =
                    std::find_if_not(value.begin() + static_cast<ptrdiff_t>(sign) + 1, value.end(),
                                     [](unsigned char c) { return std::isalnum(c); });
                const std::string name(value.begin() + static_cast<ptrdiff_t>(sign) + 1, end);
                if (name.empty() || std::isdigit(static_cast<unsigned char>(name[0]))) continue;
                if (const std::string* styled = Style::Find(name))
                    value.replace(sign, name.size() + 1, *styled);
                else
                    AddFault(attribute.name(), "the style has no value " + Quote("$" + name));
            }
            // The new value may be stored outside the buffer. Faults in attributes therefore point
            // at the name, which stays where it was.
            if (value != attribute.value()) attribute.set_value(value.c_str());
        }
        for (const pugi::xml_node child : node.children()) ReplaceNames(child);
    }

    // Counts the line ends before the place: with two of them the line is 3. The clamp keeps the
    // offset within the text.
    void AddFault(const char* place, const std::string& what) {
        const auto before = text.begin() + std::clamp<ptrdiff_t>(place - bufferStart, 0, std::ssize(text));
        faults.push_back({file, static_cast<int>(std::count(text.begin(), before, '\n')) + 1, what});
    }

    static std::string Quote(std::string_view name) { return "\"" + std::string(name) + "\""; }

    TemplatePlan::Object& ObjectAt(Place place) { return plan.objects[static_cast<size_t>(place.object)]; }
    TemplatePlan::Component& ComponentAt(Place place) {
        return ObjectAt(place).components[static_cast<size_t>(place.component)];
    }

    // --- Objects and components

    void EnterObject(pugi::xml_node node, int parent) {
        Place place{FindIncludedChild(parent, node.attribute("name").value())};
        const pugi::xml_attribute source = node.attribute("template");
        if (place.object < 0) {
            place.object = static_cast<int>(plan.objects.size());
            if (!source || !Include(source, parent)) plan.objects.emplace_back().parent = parent;
        } else if (source) {
            AddFault(source.name(), "the object is there already and cannot begin with a template");
        }
        Enter(node, place);

        for (const pugi::xml_node child : node.children()) {
            // Leading blanks and line ends are skipped, so that the fault names the line where the
            // text itself begins.
            if (child.type() != pugi::node_element)
                AddFault(child.value() + std::strspn(child.value(), " \t\n"), "a text does not belong here");
            else if (child.name() == objectElement)
                EnterObject(child, place.object);
            else
                EnterComponent(child, place.object);
        }
    }

    void EnterComponent(pugi::xml_node node, int object) {
        const RecordType* type = RecordType::Find(node.name());
        if (!type || !type->isA(typeid(Component)))
            return AddFault(node.name(), "there is no component class " + Quote(node.name()));
        auto& components = ObjectAt({object}).components;
        // In an included object an element means the component of exactly that class, if there is
        // one. In any other object each element adds a component, so two of one class are
        // possible.
        auto found = ObjectAt({object}).isIncluded
                         ? std::ranges::find(components, type, &TemplatePlan::Component::type)
                         : components.end();
        if (found == components.end()) found = components.insert(found, {type, true, {}});
        Enter(node, {object, static_cast<int>(found - components.begin())});
    }

    void Enter(pugi::xml_node node, Place place) {
        // The second walk finds the Place by the address of the node. An element that could not be
        // entered has none and is passed over there.
        places[node.internal_object()] = place;
        if (const auto id = node.attribute("id")) ids.push_back({id, place});
    }

    // The names compared are those that included plans brought, since the name attributes of this
    // file are read later, in ReadObject.
    int FindIncludedChild(int parent, std::string_view name) {
        if (parent < 0 || name.empty() || !ObjectAt({parent}).isIncluded) return -1;
        for (size_t i = 0; i < plan.objects.size(); ++i)
            if (plan.objects[i].parent == parent && plan.objects[i].name == name) return static_cast<int>(i);
        return -1;
    }

    bool Include(pugi::xml_attribute path, int parent) {
        std::shared_ptr<Template> source;
        try {
            source = Resources::Load<Template>(path.value());
        } catch (const FormatError&) {
            AddFault(path.name(), "the template " + Quote(path.value()) + " has faults itself");
            return false;
        }
        if (!source) AddFault(path.name(), "there is no template " + Quote(path.value()));
        if (!source) return false;

        const int start = static_cast<int>(plan.objects.size());
        // Objects are copied, because the plan of the loaded template is shared and must not
        // change. With start 4, parent 1 becomes 5, and the included root goes under the given
        // parent. Component indices stay valid, as components keep their order.
        for (TemplatePlan::Object object : source->plan->objects) {
            object.parent = object.parent < 0 ? parent : object.parent + start;
            object.isIncluded = true;
            for (TemplatePlan::Component& component : object.components)
                MoveTargets(component.settings, start);
            plan.objects.push_back(std::move(object));
        }
        return true;
    }

    static void MoveTargets(std::vector<Setting>& settings, int distance) {
        for (Setting& setting : settings) {
            for (Place& target : setting.targets) target.object += distance;
            for (auto& record : setting.records) MoveTargets(record, distance);
        }
    }

    // --- Attributes

    void ReadObject(pugi::xml_node node) {
        const Place place = places.at(node.internal_object());
        const auto& type = static_cast<const RecordType&>(TypeOf<TemplatePlan::Object>());
        for (const pugi::xml_attribute attribute : node.attributes()) {
            const std::string_view name = attribute.name();
            if (name == "id" || name == "template") continue;
            const Field* field = FindField(type, attribute.name());
            // CheckValue tries the text on a scratch value first, so a bad text leaves the
            // object's field as it was.
            if (field && CheckValue(type, *field, attribute))
                field->Set(&ObjectAt(place), [&](void* value) {
                    SetFromText(field->type(), attribute.value(), value, AssetUse::Load);
                });
        }
        for (const pugi::xml_node child : node.children()) {
            const auto found = places.find(child.internal_object());
            if (found == places.end()) continue;
            if (child.name() == objectElement)
                ReadObject(child);
            else
                ReadComponent(child, found->second);
        }
    }

    void ReadComponent(pugi::xml_node node, Place place) {
        TemplatePlan::Component& component = ComponentAt(place);
        const auto enabled = node.attribute("enabled");
        if (enabled && !SetFromText(TypeOf<bool>(), enabled.value(), &component.isEnabled, AssetUse::Load))
            AddFault(enabled.name(), Quote(enabled.value()) + " is neither true nor false");
        // Goes behind the settings that an included template brought. Settings are applied in
        // order, so a value given here replaces the template's.
        std::ranges::move(ReadRecord(node, *component.type, place), std::back_inserter(component.settings));
    }

    // Calls itself for records inside. They have no Place of their own and pass on the
    // component's, from which handlers are searched. In a record, "id" and "enabled" are ordinary
    // field names.
    std::vector<Setting> ReadRecord(pugi::xml_node node, const RecordType& type, Place place) {
        std::vector<Setting> settings;
        const bool isComponent = type.isA(typeid(Component));
        for (const pugi::xml_attribute attribute : node.attributes()) {
            const std::string_view name = attribute.name();
            if (isComponent && (name == "id" || name == "enabled")) continue;
            if (const Field* field = FindField(type, attribute.name()))
                ReadField(type, *field, attribute, place, settings);
        }
        for (const pugi::xml_node child : node.children()) {
            const Field* field = FindField(type, child.name());
            if (!field) continue;
            const RecordType* record = RecordIn(field->type());
            if (!record) {
                AddFault(child.name(), type.shortName + "::" + field->name + " holds no records");
                continue;
            }
            // Elements of one field share a setting, even with others between them: two elements
            // named "tab" give one setting with two records.
            auto setting = std::ranges::find(settings, field, &Setting::field);
            if (setting == settings.end()) setting = settings.insert(setting, {field, {}, {}, nullptr, {}});
            setting->records.push_back(ReadRecord(child, *record, place));
        }
        return settings;
    }

    static const RecordType* RecordIn(const Type& type) {
        if (type.kind == Type::Kind::List) return RecordIn(static_cast<const ListType&>(type).element());
        return type.kind == Type::Kind::Record ? static_cast<const RecordType*>(&type) : nullptr;
    }

    const Field* FindField(const RecordType& type, const char* name) {
        const Field* field = type.FindField(name);
        if (!field) AddFault(name, type.shortName + " has no field " + Quote(name));
        return field;
    }

    bool CheckValue(const RecordType& type, const Field& field, pugi::xml_attribute attribute) {
        const bool isRead =
            SetFromText(field.type(), attribute.value(), field.type().New().get(), AssetUse::Find);
        if (!isRead)
            AddFault(attribute.name(),
                     Quote(attribute.value()) + " is no value for " + type.shortName + "::" + field.name);
        return isRead;
    }

    void ReadField(const RecordType& type, const Field& field, pugi::xml_attribute attribute, Place place,
                   std::vector<Setting>& settings) {
        Setting setting{&field, attribute.value(), {}, nullptr, {}};
        if (field.type().kind == Type::Kind::Event) {
            if (!FindHandler(static_cast<const EventType&>(field.type()), attribute, place, setting)) return;
        } else if (const ReferenceType* reference = ReferenceIn(field.type())) {
            // An empty text names no ids and leaves the targets empty. The setting is then applied
            // as text, which makes a list empty.
            for (const std::string_view name : SplitList(attribute.value()))
                FindTargets(name, *reference, attribute, setting);
        } else if (!CheckValue(type, field, attribute)) {
            return;
        }
        settings.push_back(std::move(setting));
    }

    // --- References and handlers

    static const ReferenceType* ReferenceIn(const Type& type) {
        if (type.kind == Type::Kind::List) return ReferenceIn(static_cast<const ListType&>(type).element());
        return type.kind == Type::Kind::Reference ? static_cast<const ReferenceType*>(&type) : nullptr;
    }

    // Calls a function with the components around a place, the nearest first, until it returns true.
    template <class Function>
    bool FindAround(Place place, const Function& function) {
        // Begins with the object of the place and climbs to the root, whose parent is -1. The
        // component of the place itself is among the candidates.
        for (int object = place.object; object >= 0; object = ObjectAt({object}).parent)
            for (size_t i = 0; i < ObjectAt({object}).components.size(); ++i)
                if (function(Place{object, static_cast<int>(i)})) return true;
        return false;
    }

    bool FindHandler(const EventType& event, pugi::xml_attribute attribute, Place place, Setting& setting) {
        const bool isFound = FindAround(place, [&](Place candidate) {
            // Each try overwrites handler and target, so in the end they belong to the match. The
            // nearest handler of the name ends the search even if its values do not fit; that is
            // then a fault.
            setting.handler = ComponentAt(candidate).type->FindHandler(attribute.value());
            setting.targets = {candidate};
            return setting.handler != nullptr;
        });
        if (!isFound)
            AddFault(attribute.name(), "no component around it has a handler " + Quote(attribute.value()));
        else if (!event.Fits(*setting.handler))
            AddFault(attribute.name(), "the handler " + Quote(attribute.value()) +
                                           " takes other values than " + Quote(attribute.name()) + " gives");
        return isFound;
    }

    void FindTargets(std::string_view name, const ReferenceType& reference, pugi::xml_attribute attribute,
                     Setting& setting) {
        bool isFound = false;
        for (Id& id : ids) {
            if (id.attribute.value() != name) continue;
            AddTarget(id, reference, setting);
            isFound = true;
        }
        if (!isFound) AddFault(attribute.name(), "nothing has the id " + Quote(name));
    }

    void Bind(Id& id) {
        const char* name = id.attribute.value();
        const bool isFound = FindAround(id.place, [&](Place candidate) {
            TemplatePlan::Component& component = ComponentAt(candidate);
            const Field* field = component.type->FindField(name);
            // The id of a component cannot fill a Ref of that same component. For an id on an
            // object, component is -1 and equals no candidate, so the object's own components are
            // asked as well.
            const ReferenceType* reference =
                field && candidate != id.place ? ReferenceIn(field->type()) : nullptr;
            if (!reference) return false;
            auto setting = std::ranges::find(component.settings, field, &Setting::field);
            if (setting == component.settings.end())
                setting = component.settings.insert(setting, {field, {}, {}, nullptr, {}});
            AddTarget(id, *reference, *setting);
            return true;
        });
        if (!isFound && !id.isUsed)
            AddFault(id.attribute.name(), "no component around it has a Ref " + Quote(name));
    }

    // The type that the Ref wants decides what the id stands for: the object itself, the component
    // with the id or, for an id on an object, its first fitting component. With an id on object 3,
    // whose components are a Rectangle and a Button, a Ref to a Button gets object 3, component 1.
    // If none fits, the index equals the number of components, which leads to the fault.
    void AddTarget(Id& id, const ReferenceType& reference, Setting& setting) {
        id.isUsed = true;
        const auto& components = ObjectAt(id.place).components;
        const auto fits = [&](const TemplatePlan::Component& component) {
            return component.type->isA(reference.target);
        };
        Place target = id.place;
        if (reference.target == typeid(SceneObject)) {
            target.component = -1;
        } else if (target.component < 0) {
            target.component = static_cast<int>(std::ranges::find_if(components, fits) - components.begin());
        }
        const bool isObject = target.component < 0;
        if (!isObject && (target.component == std::ssize(components) || !fits(ComponentAt(target))))
            return AddFault(id.attribute.name(),
                            Quote(id.attribute.value()) + " is of another type than its Ref");
        if (setting.field->type().kind != Type::Kind::List && !setting.targets.empty())
            return AddFault(id.attribute.name(),
                            Quote(id.attribute.value()) + " is there twice, but its Ref holds one");
        setting.targets.push_back(target);
    }

    const std::string file;
    const std::string text;
    const char* bufferStart;
    std::map<const void*, Place> places;
    std::vector<Id> ids;
};

}  // namespace

// Replaces whatever faults held before. The plan is handed over even when there are faults and may
// then be without objects, so callers must look at the faults first.
TemplatePlan ReadTemplate(const std::string& file, std::vector<Template::Fault>& faults) {
    TemplateReader reader(file);
    faults = std::move(reader.faults);
    return std::move(reader.plan);
}

}  // namespace Engine
