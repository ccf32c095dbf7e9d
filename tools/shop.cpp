// ./tool shop FOLDER [WORD...]: takes pictures of main menu, map, garage, store and gear bags as a new player
// sees them, a rich one and one who owns everything, in both languages, on screens of three shapes, and says
// what is wrong on each. With words only those whose names have all of them, such as "new English wide
// garage".

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "game/menus/Popup.h"
#include "tests/flows/Flaws.h"
#include "tests/flows/ShopScreens.h"

#include <algorithm>
#include <cstdio>

using namespace Engine;

namespace {

struct Shape {
    std::string name;
    glm::ivec2 pixels;
};
const std::vector<Shape> shapes{{"wide", {1280, 720}}, {"tablet", {1024, 768}}, {"phone", {1680, 720}}};
constexpr double seconds = 1.5;  // until everything has come to rest

void Film(const std::string& file) {
    Application::Current().RunFor(seconds);
    ReplaceFile(file + ".png", Screen::Capture().ToPng());
    std::printf("%s\n", file.c_str());
    for (const std::string& flaw : FindFlaws()) std::printf("    %s\n", flaw.c_str());
    std::fflush(stdout);
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        std::fprintf(stderr, "usage: ./tool shop FOLDER [WORD...]\n");
        return 2;
    }
    Log::SetQuiet(true);
    const std::filesystem::path folder = arguments[1];
    create_directories(folder);
    const std::vector<std::string> words(arguments + 2, arguments + count);

    for (const std::string& player : ShopScreens::players)
        for (const char* language : {"English", "Swedish"})
            for (const Shape& shape : shapes) {
                std::vector<ShopScreens::View> views = ShopScreens::All();
                const std::string start = player + "-" + language + "-" + shape.name + "-";
                std::erase_if(views, [&](const ShopScreens::View& view) {
                    const std::string name = start + view.name;
                    return std::ranges::any_of(
                        words, [&](const std::string& word) { return name.find(word) == name.npos; });
                });
                if (views.empty()) continue;
                Window::hiddenSize = shape.pixels;
                Application application;
                ShopScreens::Start(player, language);
                for (const ShopScreens::View& view : views) {
                    view.open();
                    Film(folder / (start + view.name));
                    Popup<>::DestroyAll();
                }
            }
    return 0;
}
