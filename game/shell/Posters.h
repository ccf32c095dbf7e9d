#pragma once

#include "game/services/AdNetwork.h"
#include "game/shell/Poster.h"

/// The posters take the place of advertisements, since no network for these is connected.
class Posters : public AdNetwork {
public:
    Engine::Promise<> Load(const std::string& adUnitId) override;
    bool IsReady(const std::string& /*adUnitId*/) const override { return !next.empty(); }
    Engine::Promise<bool> Show(const std::string& adUnitId, const std::string& placement) override;
    void Hide() override;

private:
    std::string next;  ///< the brand; empty before there is one
    Engine::Ref<Poster> poster;
};
