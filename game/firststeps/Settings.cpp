#include "game/firststeps/Settings.h"

#include "engine/data/Localisation.h"

std::string Onboarding::Settings::Text(std::string_view term) {
    return Engine::Localisation::Text("Onboarding/" + std::string(term), {{"GREEN", colorGreen()},
                                                                          {"YELLOW", colorYellow()},
                                                                          {"BLUE", colorBlue()},
                                                                          {"RED", colorRed()},
                                                                          {"PURPLE", colorPurple()}});
}
