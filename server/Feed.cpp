/*
 * Shows the news feed page by page and lets moderators add to it. Both operations work on the
 * table feed, whose times are in milliseconds.
 */
#include "game/backend/api/Feed.h"

#include "server/Operations.h"
#include "server/Page.h"

namespace BackEnd {
namespace {

using namespace ZarvoNet::API;
using For = Operations::For;

void GiveFeed(Call& call, const GetFeed::Request& request, GetFeed::Response& answer) {
    const Page page(request.cursor, request.count);
    // The id decides between messages of the same time. Without it their order could differ
    // between two requests, and a page could repeat or miss some.
    answer.events = call.database.Select<FeedEvent>(
        "SELECT channel, posted, message FROM feed WHERE posted >= ? ORDER BY posted DESC, id DESC "
        "LIMIT ? OFFSET ?",
        request.dateFrom, page.rows, page.first);
}

// A message posted at 100'000 and sent again at 150'000 is dropped, since 100'000 > 90'000. Sent
// again at 170'000, it is stored a second time.
void AddNews(Call& call, const CreateFeedEvent::Request& request, CreateFeedEvent::Response&) {
    Call::CheckName(request.channel, 100);
    Call::CheckText(request.message, "The message", 2000);
    // The answer to the first request may have been lost.
    if (call.database.Find<int>("SELECT 1 FROM feed WHERE channel = ? AND message = ? AND posted > ?",
                                request.channel, request.message, call.now - 60'000))
        return;
    call.database.Run("INSERT INTO feed (channel, posted, message) VALUES (?, ?, ?)", request.channel,
                      call.now, request.message);
}

}  // namespace

void AddFeedOperations(Operations& operations) {
    operations.Read<GetFeed>(For::Everybody, GiveFeed);
    operations.Change<CreateFeedEvent>(For::Moderators, AddNews);
}

}  // namespace BackEnd
