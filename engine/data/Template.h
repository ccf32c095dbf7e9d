#pragma once

#include "engine/core/SceneObject.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

struct TemplatePlan;

/// A tree of objects with their components, as an XML file describes it:
///
///     <Object name="MainMenu">
///         <MainMenu openTime="0.5" tabColours="#FFF, #1DF261"/>
///         <Object name="Start" id="startButton" template="Menu/Widgets/Button">
///             <Rectangle size="300 80"/>
///             <Button onClick="OnClickStart"/>
///         </Object>
///     </Object>
///
/// - An element is an object or, by the name of its class, a component of the object around it. The class
///   must be described and registered (see Describe.h and ENGINE_TYPE).
/// - Attributes set described fields, in the order in which they stand. An object has `name`, `active`,
///   `layer`, `position`, `rotation` (degrees) and `scale`; a component also has `enabled`. A list takes
///   values with commas between them. A field that holds a record, or a list of records, takes elements of
///   its own name.
/// - "$sun" in an attribute stands for the value of that name in the Style.
/// - `id` puts the object or component into the Ref of that name on the nearest enclosing component that has
///   one; several with one id fill a list. Any other Ref can name ids of the same file in its attribute.
/// - An event names a handler of the nearest enclosing component that has one of that name.
/// - `template` begins an object with all that another template makes. A component or object inside it then
///   means the one that is there already: components are told by their class, objects by their name.
class Template {
public:
    static constexpr std::string_view assetFiles = "templates/*.xml";

    /// Raises a FormatError that lists all faults of the file.
    static std::shared_ptr<Template> LoadAsset(const std::string& file);

    struct Fault {
        std::string file;
        int line;
        std::string text;
    };
    /// Everything in a file that leads nowhere or cannot be read.
    static std::vector<Fault> Check(const std::string& file);

    /// Makes the objects, as the last child of a parent or at the top of the main scene. Components are
    /// created when all fields are set, and before this returns, unless they stay inactive.
    SceneObject& Instantiate(SceneObject* parent = nullptr) const;

    explicit Template(std::shared_ptr<const TemplatePlan> contents) : plan(std::move(contents)) {}

    const std::shared_ptr<const TemplatePlan> plan;
};

}  // namespace Engine
