#pragma once

#include "engine/core/SceneObject.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

/// A list of what developers can change while the game runs. Whoever adds a row says where its value lives.
/// Rows stand below the title of their category, which opens and closes it; without one they stand in the
/// list itself.
class DebugSettingsList : public Engine::Component {
public:
    void Clear();

    void AddAction(const std::string& category, const std::string& description,
                   std::function<void()> onClicked);
    /// The same with a picture. It is shown as soon as it is there.
    Engine::Picture& AddPicture(const std::string& category, const std::string& description,
                                std::function<void()> onClicked);
    void AddAlternative(const std::string& category, const std::string& description,
                        std::vector<std::string> alternatives, int selected,
                        std::function<void(int)> onChanged);
    /// One of all ItemColors by its id, or an empty one for what stands first.
    void AddColour(const std::string& description, const std::string& first, const std::string& selected,
                   std::function<void(std::string)> onChanged);
    void AddBoolean(const std::string& category, const std::string& description, bool isSelected,
                    std::function<void(bool)> onChanged);
    Engine::Slider& AddInteger(const std::string& category, const std::string& description, int least,
                               int most, int value, std::function<void(int)> onChanged);
    Engine::Slider& AddFloat(const std::string& category, const std::string& description, float least,
                             float most, float value, std::function<void(float)> onChanged);
    /// Tells when the player has finished typing.
    void AddText(const std::string& category, const std::string& description, const std::string& current,
                 std::function<void(std::string)> onEndEdit);

    ENGINE_DESCRIBE(DebugSettingsList, (Engine::Component))

private:
    Engine::SceneObject& GetRoot(const std::string& category);
    template <class T>
    T& AddRow(const std::string& category, const std::string& description, const std::string& templateName);
    Engine::Slider& AddSlider(const std::string& category, const std::string& description, float least,
                              float most, float value, bool isWhole, std::function<void(float)> onChanged);

    std::map<std::string, Engine::Ref<Engine::SceneObject>>
        categories;  ///< their rows' parents, by name in lower case
};
