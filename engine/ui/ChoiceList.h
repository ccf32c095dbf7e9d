#pragma once

#include "engine/core/Event.h"
#include "engine/data/Describe.h"
#include "engine/ui/Pointer.h"

#include <string>
#include <vector>

namespace Engine {

class Rectangle;

/// The open list of a drop-down. A click beside it, or the back key, closes it; what the player
/// types leads to the first choice that begins with it.
class ChoiceList : public Component, public BackTarget {
public:
    Ref<Rectangle> panel;  ///< around the rows
    Ref<Rectangle> rows;
    Event<int> onChosen;

    /// Opens it below a rectangle, or above where there is more room.
    static ChoiceList& Open(Rectangle& below, const std::vector<std::string>& choices, int chosen);

    void OnFrame() override;
    void OnBack() override { OnClickBeside(); }
    void OnClickBeside();

    ENGINE_DESCRIBE(ChoiceList, (Component), panel, rows, OnClickBeside)

private:
    void Fill(const std::vector<std::string>& choices, int chosen);
    void PlaceBeside(Rectangle& opener, int rowCount);
    /// Moves a row to the middle of the list.
    void Reveal(int row) const;

    std::vector<std::string> names;  ///< of the choices, in small letters
    std::string typed;
    double lastStroke = 0;  ///< on Clock::unscaledTime
};

}  // namespace Engine
