/*
 * Adds the five marker colours to the caller's figures and looks the term up below "Onboarding/",
 * so "Versus/Won" is read as "Onboarding/Versus/Won".
 */
#include "game/firststeps/Settings.h"

std::string Onboarding::Settings::Text(std::string_view term, Engine::Localisation::Parameters parameters) {
    parameters.insert(parameters.end(), {{"GREEN", colorGreen()},
                                         {"YELLOW", colorYellow()},
                                         {"BLUE", colorBlue()},
                                         {"RED", colorRed()},
                                         {"PURPLE", colorPurple()}});
    return Engine::Localisation::Text("Onboarding/" + std::string(term), parameters);
}
