#pragma once

#include "engine/data/Template.h"
#include "engine/ui/LocalisedText.h"
#include "game/backend/api/Tracks.h"

#include <optional>
#include <string>
#include <vector>

/// The tracks that a rider has published, page by page.
class HUDProfileTracks : public Engine::Component {
public:
    using Order = ZarvoNet::API::Qrux::PublishedLevel::Order;

    std::shared_ptr<Engine::Template> row;
    Engine::Ref<Engine::SceneObject> levelList;  ///< what the rows stand on
    Engine::Ref<Engine::SceneObject> nothing;    ///< shows when there are none
    /// The headers of names, ratings and attempts, which show how the list is sorted.
    std::vector<Engine::Ref<Engine::LocalisedText>> headers;

    void Setup(const std::string& newUserId);

    void OnCreate() override;
    void OnShow() override { Populate(); }
    void OnClickOrderName() { Sort(0, Order::NameAsc, Order::NameDesc); }
    void OnClickOrderRating() { Sort(1, Order::RatingAsc, Order::RatingDesc); }
    void OnClickOrderAttempts() { Sort(2, Order::AttemptsAsc, Order::AttemptsDesc); }

    ENGINE_DESCRIBE(HUDProfileTracks, (Engine::Component), row, levelList, nothing, headers, OnClickOrderName,
                    OnClickOrderRating, OnClickOrderAttempts)

private:
    /// Goes on from the column's way up to its way down, and from there to no order.
    void Sort(size_t column, Order ascending, Order descending);
    void ShowFirstPage();
    /// Shows the next page.
    void Populate();

    std::string userId;
    Order order{};
    std::optional<std::string> cursor;
};
