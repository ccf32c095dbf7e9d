// ./tool shop FOLDER [WORD...]: takes pictures of main menu, map, garage, store and gear bags as a new player
// sees them, a rich one and one who owns everything, in both languages, on screens of three shapes, and says
// what is wrong on each. With words only those whose names have all of them, such as "new English wide
// garage". With --clicks in place of the folder it presses everything twice, with a finger and with a
// controller, and says what comes of it that one press does not do; with --arrows it says to what they do not
// lead.

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/draw/Window.h"
#include "game/menus/Popup.h"
#include "tests/flows/ShopScreens.h"
#include "tools/Album.h"
#include "tools/Tool.h"

#include <optional>

using namespace Engine;

int Run(int count, char** arguments) {
    if (count < 2) throw Misuse();
    Log::SetQuiet(true);
    Album album(count, arguments);

    for (const std::string& player : ShopScreens::players)
        for (const char* language : {"English", "Swedish"})
            for (const Shape& shape : shapes) {
                std::vector<ShopScreens::View> views = ShopScreens::All();
                const std::string start = player + "-" + language + "-" + shape.name + "-";
                std::erase_if(
                    views, [&](const ShopScreens::View& view) { return !album.IsWanted(start + view.name); });
                if (views.empty()) continue;
                Window::hiddenSize = shape.pixels;
                std::optional<Application> application;
                const auto begin = [&] {
                    application.reset();
                    application.emplace();
                    ShopScreens::Start(player, language);
                };
                begin();
                for (const ShopScreens::View& view : views) {
                    album.Take(start + view.name, [&] {
                        if (album.isForClicks()) begin();  // the last click may have led anywhere
                        view.open();
                    });
                    Popup<>::DestroyAll();
                }
            }
    if (!album.hasTaken) throw Misuse("No picture has all of these words in its name");
    return 0;
}
