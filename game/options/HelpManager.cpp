#include "game/options/HelpManager.h"

#include "game/backend/Pages.h"

void HelpManager::ShowFAQs() {
    Pages::Open("help");
}

void HelpManager::ShowSupport() {
    Pages::Open("support");
}
