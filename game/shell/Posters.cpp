/*
 * Load picks the next poster from the list of assets, and Show opens it as a popup. Load has to
 * come first, since Show takes the brand from the path that it chose. The promise of Show resolves
 * when the popup closes.
 */
#include "game/shell/Posters.h"

#include "engine/core/Application.h"
#include "engine/data/Resources.h"

#include <algorithm>

using namespace Engine;

Promise<> Posters::Load(const std::string&) {
    // Each in its turn, from a different one on in each run.
    const std::vector<std::string> all = Resources::List(Texture::assetFiles, "Posters");
    if (all.empty()) return Promise<>::Rejected("There are no posters");
    const auto last = std::ranges::find(all, next);
    // One place on from the last: of 3 posters the one at 2 gives 3, and 3 % 3 leads back to 0.
    const size_t place = last != all.end() ? static_cast<size_t>(last - all.begin()) + 1
                                           : static_cast<size_t>(Application::Current().random.Int(0, 100));
    next = all[place % all.size()];
    return Promise<>::Resolved();
}

Promise<bool> Posters::Show(const std::string&, const std::string&) {
    const Deferred<bool> closed;
    poster = Poster::Open();
    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole name is taken.
    poster->Init(next.substr(next.rfind('/') + 1));
    poster->onClose = [closed] { closed.Resolve(true); };
    return closed.promise();
}

void Posters::Hide() {
    if (poster) poster->Close();
}
