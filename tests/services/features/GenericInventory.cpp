/*
 * Checks the service that remembers which item is selected in each category, against scripted HTTP
 * replies. A selection is judged against the fetched list first, and only an item listed as
 * available gets through to the backend. Answers to requests come while `Run` lets time pass, so
 * the state they change is compared after it.
 */
#include "services/features/collection/GenericInventory.h"

#include <gtest/gtest.h>

#include "services/core/PubSub.h"
#include "tests/support/localserver/ClientWithBackend.h"

TEST(GenericInventory, OnlyWhatIsAvailableCanBeSelected) {
    ClientWithBackend client;
    client.Http.Answer("GET", "/GenericInventory/fetch",
                       {.Body = R"({"categories": [{"category": "avatar", "selected": "smith",
                                    "available": ["smith", "baker"], "locked": ["elder"]}]})"});
    client.Http.Answer("POST", "/GenericInventory/setSelected", {{.Body = "{}"}, {.Body = "{}"}, {.Status = 500}});
    auto inventory = client.SignOn().GenericInventory;
    std::vector<std::string> heard;
    auto select = [&](const char* category, const char* item) {
        inventory->SetSelected(
            category, item, [&](const HTTPUtils::BaseResult& answer) { heard.push_back(ToString(answer.resultCode)); });
    };
    int refreshes = 0;
    PubSub::AddPushHandler("generic_inventory_refresh", [&](auto&&...) { refreshes++; });

    EXPECT_EQ(inventory->GetSelected("avatar"), "");
    select("avatar", "baker");
    inventory->Refresh();
    client.Run(0.5);
    EXPECT_EQ(refreshes, 1);
    EXPECT_EQ(inventory->GetSelected("avatar"), "smith");
    // This item is locked and the category below is unknown, so both are refused at once, without
    // a `Run`. The first error came from selecting before anything was fetched.
    select("avatar", "elder");
    select("title", "smith");
    EXPECT_EQ(heard, std::vector<std::string>(3, "ClientError"));

    select("avatar", "smith");
    select("avatar", "baker");
    client.Run(0.5);
    EXPECT_EQ(heard, (std::vector<std::string>{"ClientError", "ClientError", "ClientError", "Ok", "Ok"}));
    EXPECT_EQ(inventory->GetSelectedCategories().at(0).selected, "baker");
    // With the third post and the fetches from here on answered by 500, the last accepted item,
    // baker, stays selected.
    client.Http.Answer("GET", "/GenericInventory/fetch", {.Status = 500});
    select("avatar", "smith");
    client.Run(0.5);
    EXPECT_EQ(inventory->GetSelected("avatar"), "baker");
    EXPECT_EQ(client.Player.Seen.back(), "unavailable GenericInventory");
    EXPECT_EQ(client.Http.RequestsTo("/GenericInventory/fetch").at(0).Parameter("lang"), "en_US");
}
