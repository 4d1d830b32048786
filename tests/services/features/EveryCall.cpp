/*
 * Makes one fixed list of calls in three passes: undisturbed, with each call lost on its way, and
 * with each answer lost on its way back. Evening::Make arms the break for a row's path and lets
 * the row act; the request then comes through Carry, which drops it once and lets the repetition
 * pass. Afterwards Make records what was told, what the client shows and what the backend stores,
 * and the later passes must match the first line by line. The rows of a pass share one Evening, so
 * each starts from what the rows before it have left. A second test compares the list with the
 * paths that the backend answers.
 */
#include <algorithm>
#include <map>
#include <set>

#include <gtest/gtest.h>
#include <unicode/regex.h>

#include "base/DateTime.h"
#include "base/Format.h"
#include "base/Random.h"
#include "base/Text.h"
#include "config/GameManager.h"
#include "config/ResourceIds.h"
#include "localserver/accounts/Accounts.h"
#include "localserver/accounts/Sessions.h"
#include "localserver/collection/Possessions.h"
#include "localserver/matches/EventRuns.h"
#include "localserver/matches/EventStanding.h"
#include "localserver/matches/RankStandings.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/social/Relations.h"
#include "services/core/Analytics.h"
#include "services/core/ErrorReporting.h"
#include "services/core/PubSub.h"
#include "services/core/ServerMessages.h"
#include "services/core/accounts/AccountChecks.h"
#include "services/core/accounts/OrvoAccountTransfer.h"
#include "services/core/accounts/OrvoAccountUpgrading.h"
#include "services/core/auth/DevAuth.h"
#include "services/core/auth/OrvoDeviceIdAuth.h"
#include "services/core/auth/OrvoGamecodeAuth.h"
#include "services/core/auth/OrvoLegalDocumentUtilities.h"
#include "services/core/auth/OrvoLoginTokenAuth.h"
#include "services/core/auth/OrvoUsernameAndPasswordAuth.h"
#include "services/core/social/Chat.h"
#include "services/core/social/Friends.h"
#include "services/core/social/Presence.h"
#include "services/features/collection/Crafting.h"
#include "services/features/collection/GenericInventory.h"
#include "services/features/collection/Inventory.h"
#include "services/features/matches/Arena.h"
#include "services/features/matches/Events.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/CampaignService.h"
#include "services/features/progress/DailyRewards.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Quests.h"
#include "services/features/progress/Rewards.h"
#include "services/features/progress/Stats.h"
#include "services/features/progress/StoryPlace.h"
#include "services/features/shop/Packages.h"
#include "services/features/shop/Shop.h"
#include "tests/support/localserver/BackendCalls.h"
#include "tests/support/localserver/Outcome.h"
#include "tests/support/localserver/TwoPlayers.h"

namespace {

// Where the line breaks when a call is sent for the first time.
enum class Break : uint8_t { Never, BeforeTheBackend, BehindIt };

// What the player was told, and what the client and the backend know afterwards.
struct Outcome {
    // The row's path, used to name the call when a comparison fails.
    std::string Call;
    // One line for each thing heard, with the answers to callbacks first and the dialogs after
    // them. How the two were mixed in time is not recorded.
    std::string Told;
    // This and the backend's state are indented JSON in which changing values are replaced, so
    // that texts from different passes can be compared.
    std::string Client;
    std::string Backend;
};

// Mia makes all calls that there are, one after another.
class Evening : public TwoPlayers {
public:
    // The usual handlers are copied before the body adds its own. Carry passes requests on to that
    // copy; handing them to Http.Handlers would lead back to Carry.
    explicit Evening(Break line) : _break(line), _usual(Http.Handlers) {
        // Both methods go through Carry, whatever the path, so a row can break a GET as well as a
        // POST.
        for (const char* method : {"GET", "POST"})
            Http.Handlers.Add(method, "*", [this](const ServerRequest& request) { return Carry(request); });
        GameManager::Instance().InitializeForSim();
        GameManager::Instance().Config->initialized = true;
        BackendCalls::MakeTester(Backend, Mia);
        using enum LocalServer::Currency;
        // Enough of each currency that no purchase in the list fails for want of money. It is
        // given in the backend before Mia signs on below.
        for (LocalServer::Currency currency : {gold, gems, tickets})
            Owned().Add(currency, 100'000);
        Owned().AddPackages("cardpack_core", 5);
        // More than a deck may hold.
        Owned().AddCards(UniqueResourceId::FromName("kettle_ram").Id, 9);
        Backend.Presences[Ben] = {};
        SwitchTo(Mia);
        // Asks for the packages anew and leaves time for the answers, so that the first row starts
        // with a client at rest.
        Services().Packages->Refresh();
        Run(5);
    }

    struct Row {
        // The path that Act must cause to be called, directly or by what the client does on its
        // own. HasARow also looks it up among the backend's paths, so it must match exactly.
        const char* Path;
        // A plain function pointer, which lets the table be constexpr. The lambdas therefore
        // cannot capture anything and get the evening as an argument.
        void (*Act)(Evening& evening);
    };
    // Runs one row and takes its record. What was heard earlier is cleared first, but the state of
    // client and backend is kept for the next row.
    Outcome Make(const Row& row) {
        _told.clear();
        Player.Seen.clear();
        // Both start with the same path but end differently: _breaksAt is emptied by the first
        // arrival, while _path stays, so that a repetition is still recognized and seeded alike.
        _path = _breaksAt = row.Path;
        row.Act(*this);
        // Leaves time for a lost call to be sent again and answered before anything is compared.
        Run(5);
        // Carry empties _breaksAt when the call arrives. If it is still set, the row did not make
        // its call and would prove nothing.
        EXPECT_TRUE(_breaksAt.empty()) << row.Path << " was not called";
        // Disarms the break even if the call never came, so it cannot strike something sent after
        // the row.
        _breaksAt.clear();
        for (const std::string& dialog : Player.Seen)
            _told += dialog + "\n";
        return {row.Path, _told, Describe(ShownByClient()), Describe(KnownToBackend())};
    }

    // Takes any answer.
    auto Hear() {
        // Writes a line at each call, so a callback that comes twice after a repetition shows up
        // as a difference. It holds a pointer to this evening and must not be called after its
        // end.
        return [this](const auto&... answer) {
            _told += "answered\n";
            (Note(answer), ...);
        };
    }
    // For calls that no service of the client makes now.
    void Post(EndpointType service, const char* name, const JsonValue& body) {
        // Goes past the services but through the same HTTP layer, so the call is broken and
        // repeated like the others. The token is that of whoever is signed on at the moment.
        HTTPUtils::Post(body.Write(), Root->Endpoint(service), name, Root->AuthData()->token,
                        [this](const HTTPUtils::BaseResult& answer) { Note(answer); });
    }
    // Always Mia's belongings in the backend, even while a row has somebody else signed on.
    LocalServer::Possessions Owned() { return {Backend, Mia}; }

    // Lives as long as the evening, since the results of the name and email checks are read from
    // it after each row.
    AccountChecks Checks;

private:
    // Decides the fate of each request. Take a purchase with Break::BehindIt: the backend books
    // it, the client gets status 0 and sends it again, and the repetition goes to the backend as
    // usual. If the backend did not recognize it, the gold would be gone twice and the comparison
    // would fail.
    ServerReply Carry(const ServerRequest& request) {
        // The same packs and offers, whenever the call arrives.
        if (request.Path == _path)
            Random::SeedForTest(1);
        // Other calls pass undisturbed, and so does the repetition, because the path has been
        // cleared by then.
        if (request.Path != _breaksAt)
            return _usual.Answer(request);
        // Must come before the answer, so that just the first attempt is lost and the client can
        // succeed with the next.
        _breaksAt.clear();
        // With BeforeTheBackend the backend never hears of the first attempt; in the other two
        // cases it does its work.
        if (_break != Break::BeforeTheBackend)
            _lastReply = _usual.Answer(request);
        // Status 0 stands for a line that gave no answer at all, unlike an error that the backend
        // sends.
        return _break == Break::Never ? _lastReply : ServerReply{.Status = 0};
    }

    // Picks by type at compile time: numbers and truth values as digits (true becomes 1), HTTP
    // results by their code, optional values by whether they are filled. An answer of any other
    // type adds nothing, so its content is not compared here.
    template <class Answer>
    void Note(const Answer& answer) {
        if constexpr (std::is_arithmetic_v<Answer>)
            _told += std::to_string(answer) + "\n";
        else if constexpr (std::is_base_of_v<HTTPUtils::BaseResult, Answer>)
            _told += ToString(answer.resultCode) + "\n";
        else if constexpr (requires { answer.has_value(); })
            _told += answer.has_value() ? "an answer\n" : "none\n";
    }

    JsonValue KnownToBackend() const {
        JsonValue state = LocalServer::StoredForm::ToJson(Backend.State());
        // These sections are emptied before the comparison, so a difference in them goes
        // unnoticed. Rows that fill gamecodes or developerSecret for their own use leave no trace
        // in the record.
        for (const char* section : {"relations", "answers", "gamecodes", "developerSecret", "lastReward"})
            state.Set(section, {});
        return state;
    }
    JsonValue ShownByClient() {
        // Gathers from the services what a player could see. Without a ready inventory there is
        // nothing to read, and the record is an empty document.
        const ServicesManager& services = Services();
        // Signed off.
        if (!services.Inventory->IsReady())
            return {};
        // The profile goes through text to become a document to which the other services' values
        // can be added.
        JsonValue shown = JsonValue::Parse(Json::Write(services.Profile->ProfileDescription()));
        // Package counts stand beside the profile's own fields, under their bundle key.
        for (auto& [key, count] : services.Packages->GetBundleKeyCountLookup())
            shown.Set(key, count);
        // Decks are listed by name in the client's order, so a changed order counts as a
        // difference too.
        for (const Ptr<InventoryDeck>& deck : services.Inventory->InventoryDescription()->decks)
            shown.Member("decks").Append(deck->displayName);
        // Both counts in one number: 2 regular and 1 premium give 201. This stays unambiguous
        // while there are fewer than 100 premium copies. The card is known by its place in the
        // list alone.
        for (const Ptr<InventoryCardType>& cardType : services.Inventory->InventoryDescription()->cardTypes)
            shown.Member("cards").Append(cardType->numRegular * 100 + cardType->numPremium);
        for (const Ptr<QuestDescription>& quest : services.Quests->QuestDescriptions())
            shown.Member("quests").Append(quest->typeName);
        // For rewards, as for friends below, the number is enough: one given twice would show.
        shown.Set("rewards", static_cast<int64_t>(services.Rewards->RewardDescriptions().size()));
        shown.Set("arena", JsonValue::Parse(Json::Write(services.Arena->ArenaClientData())));
        shown.Set("friends", static_cast<int64_t>(services.Friends->List().size()));
        shown.Set("username", ToString(Checks.RefreshChecks().Username));
        shown.Set("email", ToString(Checks.RefreshChecks().Email));
        return shown;
    }

    // Ids and hashes differ each time, and a lost call takes a moment longer.
    static std::string Describe(const JsonValue& document) {
        // In turn: UUIDs, Argon2 hashes, fields whose name begins with "seconds" up to the next
        // comma, ten-digit Unix times that begin with 17 or 18, and dates of this century. The
        // noon at which the test plays is 1798286400 and falls under the fourth. Any other number
        // of that shape is hidden as well.
        constexpr const char* Changing =
            "[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}|\\$argon2[^\"]+|\"seconds[^,]+|1[78][0-9]{8}|20[0-9]{2}-[-0-9:T."
            "]+Z?";
        // The standard library would take most of the test's time for this.
        UErrorCode error = U_ZERO_ERROR;
        // Indented, so that each value has its own line and Differ can name it. The matcher refers
        // to this text without copying it, so it must be a variable that outlives the matcher.
        const auto text = icu::UnicodeString::fromUTF8(document.Write({.Indented = true}));
        icu::RegexMatcher matcher(icu::UnicodeString::fromUTF8(Changing), text, 0, error);
        std::string described;
        matcher.replaceAll("...", error).toUTF8String(described);
        // ICU functions do nothing once the code they are given reports a failure, so one check at
        // the end covers the pattern and the replacement.
        EXPECT_TRUE(U_SUCCESS(error));
        return described;
    }

    const Break _break;
    // The handlers as they were before Carry came in between.
    const HttpHandlers _usual;
    std::string _path;
    // Where the next break is due; empty when none is armed.
    std::string _breaksAt;
    ServerReply _lastReply;
    std::string _told;
};

// Built anew for each use, from the settings and the endpoint that the services have at that
// moment.
OrvoAuthRequest SignOnRequest() {
    OrvoAuthRequest request;
    request.ServicesSettings = Services().ServicesSettings();
    request.AccountEndPoint = Services().Endpoint(EndpointType::Account);
    return request;
}

// Needs at least one deck, as front() has no answer for an empty list. It is looked up at each
// use: after the row that deletes the first deck, another one must be left for SeekMatch.
Ptr<InventoryDeck> FirstDeck() {
    return Services().Inventory->InventoryDescription()->decks.front();
}

// Trades the first card for which it is possible, so the rows need not name one. If there is none,
// no call is made and Make reports the row.
void Craft(Evening& mia, bool isSale) {
    Crafting& crafting = *Services().Crafting;
    for (const Ptr<InventoryCardType>& cardType : Services().Inventory->InventoryDescription()->cardTypes) {
        crafting.SetCardType(cardType);
        // The first check makes sure that the crafting has really taken this card; otherwise the
        // answer to whether it can be traded would be about another one.
        if (crafting.CurrentCardType() != cardType || !(isSale ? crafting.CanSellCard() : crafting.CanPurchaseCard()))
            continue;
        // This only prepares the trade; FinalizeCrafting sends it. Returning right after it keeps
        // the row to a single trade.
        isSale ? crafting.Sell() : crafting.Purchase();
        return crafting.FinalizeCrafting(mia.Hear());
    }
}

// The ids come from the content and not from the player's progress, so they are the same in all
// passes. The content must have a linear campaign with an act and a chapter, since nothing here
// checks for it.
StoryPlace FirstChapter() {
    const auto& stories = GameManager::Instance().Config->Campaigns;
    const ::Campaign& story = **std::ranges::find_if(stories, [](const auto& each) { return each->IsLinear; });
    const Act& act = *story.Acts.front();
    return {story.ResourceId.Id, act.ResourceId.Id, act.Chapters.front()->ResourceId.Id};
}

// The event that the client knows, which may lag behind the backend until the next refresh.
int64_t EventId() {
    return Services().Events->EventDescription()->eventId;
}

void SeekMatch(Evening& mia) {
    // The search stays open after this. The rows for reserving and cancelling end it themselves.
    Services().Matching->MatchRequestAdd(
        {.deckId = FirstDeck()->id, .matchType = MatchType::Multi, .matchMode = MatchMode::VersusBattle}, mia.Hear());
}

void Register(Evening& mia) {
    // A new account without a name is needed, since Mia already has hers. The client stays with
    // this account after the row.
    mia.SwitchTo(LocalServer::Accounts::Add(mia.Backend));
    AuthBase::UpgradeAccountRequest form;
    form.username = "Anna";
    form.emailAddress = "anna@home";
    // Both fields get the same value, as a form with two different ones would not lead to the
    // call.
    form.password = form.passwordConfirmation = "Secret12";
    form.legalDocumentIds = {1, 2, 3, 4};
    OrvoAccountUpgrading::UpgradeAccount(form, mia.Hear());
}

// A guest takes over the name of an account that has not seen the last document: another one in each row.
template <char Initial>
void Link(Evening& mia) {
    // 'M' gives "Milly", 'B' gives "Billy" and 'T' gives "Tilly". The std::string is needed:
    // adding a char to a literal would move a pointer instead.
    const std::string name = Initial + std::string("illy");
    const std::string ouid = BackendCalls::AddPlayer(mia.Backend, name);
    // With document 4 no longer accepted, the transfer has to pass through the acceptance between
    // its two phases. One Transfer thus makes three calls, and each of the three rows breaks
    // another of them.
    mia.Backend.ChangeAccount(ouid).accepted.erase("4");
    // The account that takes over the name is a fresh one, made after the account that owns the
    // name.
    mia.SwitchTo(LocalServer::Accounts::Add(mia.Backend));
    OrvoAccountTransfer::Transfer({name, "Secret12"}, mia.Hear());
}

// The stores differ in the name of the field that holds the identity. With "steamId" and "Ada" the
// body is {"steamId": "Ada", "createAccount": true}.
void SignOnAtStore(Evening& mia, const char* action, const char* identity, const char* player) {
    mia.Post(EndpointType::Account, action, JsonValue().Set(identity, player).Set("createAccount", true));
}

constexpr bool UseGold = true;

// In this order: some need what those before have left.
constexpr Evening::Row Calls[] = {
    {"/Shop/fetchCatalog", [](Evening& mia) { Services().Shop->Refresh(mia.Hear()); }},
    {"/Shop/purchaseWithGold",
     [](Evening& mia) { Services().Shop->PurchaseItem("packs_core_1", 1, UseGold, mia.Hear()); }},
    {"/Shop/setTargetedSaleSeen",
     [](Evening& mia) {
         // There must be a sale before it can be marked as seen, so the row brings its own.
         Services().Shop->AddTestTargetedSale();
         Services().Shop->SetTargetedSaleSeen(mia.Hear());
     }},
    {"/Packages/list", [](Evening& mia) { Services().Packages->Refresh(mia.Hear()); }},
    {"/Packages/deliver",
     [](Evening& mia) { Services().Packages->DeliverPackageByBundleKey("cardpack_core", mia.Hear()); }},
    {"/Packages/massPackOpening",
     [](Evening& mia) { Services().Packages->StartMassPackOpening(1, "", 0, mia.Hear(), mia.Hear()); }},
    {"/Inventory/list_v2", [](Evening& mia) { Services().Inventory->Refresh(mia.Hear()); }},
    {"/Inventory/createDeck",
     [](Evening& mia) {
         // The callback also gets the id of the new deck. It is dropped here, because Hear would
         // write the number into the record.
         Services().Inventory->CreateDeck("Lamps", [hear = mia.Hear()](bool success, int64_t) { hear(success); });
     }},
    {"/Inventory/saveDeck_v2",
     [](Evening& mia) {
         // The new name is set on the client first, so that saving has a change to carry to the
         // backend, where the record shows it.
         Services().Inventory->RenameDeck(FirstDeck()->id, "Kettles");
         Services().Inventory->SaveDeck(FirstDeck(), mia.Hear());
     }},
    {"/Inventory/deleteDeck", [](Evening& mia) { Services().Inventory->DeleteDeck(FirstDeck(), mia.Hear()); }},
    {"/Inventory/setSeens",
     [](Evening&) { Services().Inventory->InventoryDescription()->cardTypes[0]->hasBeenSeenRegularRequest = true; }},
    {"/Crafting/purchase", [](Evening& mia) { Craft(mia, false); }},
    {"/Crafting/sell", [](Evening& mia) { Craft(mia, true); }},
    {"/Crafting/soulTrapExtras",
     [](Evening& mia) {
         Services().Crafting->SoulTrapExtras(Crafting::SoulTrapPriority::TrapAll, mia.Hear());
     }},
    {"/GenericInventory/fetch", [](Evening& mia) { Services().GenericInventory->Refresh(mia.Hear()); }},
    {"/GenericInventory/setSelected",
     [](Evening& mia) {
         GenericInventory& items = *Services().GenericInventory;
         items.SetSelected("avatar", items.GetAvailable("avatar").back(), mia.Hear());
     }},

    {"/Profile/fetch", [](Evening& mia) { Services().Profile->Refresh(mia.Hear()); }},
    {"/Profile/setOnboardingProgress",
     [](Evening& mia) {
         Services().Profile->SetOnboardingProgress(OnboardingProgressType::HasUnlockedMenu, mia.Hear());
     }},
    {"/Profile/setSeen", [](Evening& mia) { Services().Profile->SetSeen(mia.Hear()); }},
    {"/Profile/doSeasonRollover", [](Evening& mia) { Services().Profile->DoSeasonRollover(mia.Hear()); }},
    {"/Profile/getProfileForOuid", [](Evening& mia) { Services().Profile->GetProfile(mia.Ben, mia.Hear()); }},
    {"/Profile/logMatchStart", [](Evening&) { Services().Profile->LogMatchStart({}); }},
    {"/Profile/requestOptIn", [](Evening& mia) { Services().Profile->RequestOptIn(mia.Hear()); }},
    {"/Quests/fetch", [](Evening& mia) { Services().Quests->Refresh(mia.Hear()); }},
    {"/Quests/select",
     [](Evening& mia) {
         // There must be a choice of quests at this point; at() throws if the list is empty.
         Services().Quests->SelectQuest(Services().Quests->QuestChoices().at(0).questTypeHash, mia.Hear());
     }},
    {"/Quests/setSeen",
     [](Evening& mia) {
         Services().Quests->SetSeen({Services().Quests->QuestDescriptions().at(0)->typeNameHash}, mia.Hear());
     }},
    {"/Quests/skip",
     [](Evening& mia) {
         // Skips the quest that the row before has marked as seen, so these two keep their order.
         Services().Quests->SkipQuest(Services().Quests->QuestDescriptions().at(0)->typeNameHash, mia.Hear());
     }},
    {"/Stats/fetch", [](Evening& mia) { Services().Stats->Refresh(mia.Hear()); }},
    {"/DailyRewards/list", [](Evening& mia) { Services().DailyRewards->Refresh(mia.Hear()); }},
    {"/DailyRewards/acceptReward", [](Evening& mia) { Services().DailyRewards->AcceptReward(mia.Hear()); }},
    {"/Rewards/debugGiveRewards",
     [](Evening&) { Services().Rewards->DebugGiveTestRewards(Rewards::DebugTestRewardsType::PACKS); }},
    {"/Rewards/list", [](Evening& mia) { Services().Rewards->Refresh(mia.Hear()); }},
    {"/Rewards/acceptReward",
     [](Evening& mia) {
         // Needs a reward in the client's list. The two rows before give rewards in the backend
         // and fetch them; without them at() would throw.
         Services().Rewards->AcceptReward({{Services().Rewards->RewardDescriptions().at(0).rewardId, 0}}, mia.Hear());
     }},

    {"/Campaigns/list", [](Evening& mia) { Services().Campaign->Refresh(mia.Hear()); }},
    {"/Campaigns/checkCampaignProgress",
     [](Evening&) { Services().Campaign->CheckCampaignProgress(FirstChapter().CampaignId); }},
    {"/Campaigns/setChapterDialogStatus",
     [](Evening& mia) { CampaignService::OnChapterIntroShown(FirstChapter(), 4, mia.Hear(), mia.Hear()); }},
    {"/Campaigns/debugAddNextEvent",
     [](Evening&) {
         const StoryPlace place = FirstChapter();
         Services().Campaign->DebugAddNextEvent(place.CampaignId, place.ActId, place.ChapterId, false);
     }},
    {"/Campaigns/setChapterEventChoice",
     [](Evening& mia) {
         // Takes the first event of the chapter from the content. Both callbacks are recorded, so
         // the record shows whichever of them is called.
         const int32_t event = FirstChapter().FindChapter()->ChapterEvents.front()->ResourceId.Id;
         CampaignService::OnChapterEventModalOptionChosen(FirstChapter(), event, DialogueModalType::Intro, 0,
                                                          mia.Hear(), mia.Hear());
     }},
    {"/Campaigns/debugAddNextChapter",
     [](Evening&) {
         Services().Campaign->DebugAddNextChapter(FirstChapter().CampaignId, FirstChapter().ActId, false);
     }},

    {"/Arena/fetchActiveArenaInstances", [](Evening& mia) { Services().Arena->Refresh(mia.Hear()); }},
    {"/Arena/purchaseArena",
     [](Evening& mia) {
         Services().Arena->Purchase("solo", Arena::ArenaPurchaseCurrencyType::Gold, mia.Hear());
     }},
    {"/Arena/selectClassType",
     [](Evening& mia) {
         // The Arena rows are one chain: the purchase starts the run, the class comes next, then a
         // card, and resigning ends it. The run is looked up in each row, since an answer may have
         // replaced it.
         const Ptr<ArenaClientInstance> run = Services().Arena->FindRun(ArenaType::Solo);
         Services().Arena->SelectClass("solo", run->potentialClassTypeHashes.at(0), mia.Hear());
     }},
    {"/Arena/selectCard",
     [](Evening& mia) {
         const Ptr<ArenaClientInstance> run = Services().Arena->FindRun(ArenaType::Solo);
         Services().Arena->SelectCard("solo", run->cardSelectionTypeHashes.at(0), mia.Hear());
     }},
    {"/Arena/resignArena", [](Evening& mia) { Services().Arena->Resign("solo", mia.Hear()); }},
    {"/Events/fetch", [](Evening& mia) { Services().Events->Refresh(mia.Hear()); }},
    {"/Events/purchaseEvent",
     [](Evening& mia) { Services().Events->PurchaseEvent(EventId(), Events::PurchaseType::Tickets, mia.Hear()); }},
    {"/Events/selectExplicitDeck",
     [](Evening& mia) {
         Services().Events->SelectExplicitDeck(EventId(), Services().Events->EventDescription()->explicitDecks.at(0),
                                               mia.Hear());
     }},
    {"/Events/finalizeEventRun",
     [](Evening& mia) {
         // Wins the whole run in the backend without a refresh, so the client finalizes before it
         // has heard of the wins. The run that ends here makes room for the next row, which buys
         // another.
         for (int match = 0; match < LocalServer::EventStanding::MaxWins; match++)
             LocalServer::EventRuns::AddMatch(mia.Backend, mia.Mia, LocalServer::Outcome::Won);
         Services().Events->FinalizeEventRun(EventId(), mia.Hear());
     }},
    {"/Events/purchaseEventRun",
     [](Evening& mia) { Services().Events->PurchaseEventRun(EventId(), Events::PurchaseType::Tickets, mia.Hear()); }},
    {"/Events/getEventLeaderboard",
     [](Evening& mia) { Services().Events->GetEventLeaderboard(EventId(), 1, 10, mia.Hear()); }},
    {"/Events/getEventLeaderboardRank", [](Evening&) { Services().Events->UpdateEventLeaderboardRank(); }},
    {"/Events/finalizeEvent",
     [](Evening& mia) {
         // Puts another event in place of the current one. The client has not refreshed yet, so
         // EventId still gives the old event, and that is the one to finalize.
         LocalServer::EventRuns::ChooseKind(mia.Backend, "lanterns");
         Services().Events->FinalizeEvent(EventId(), mia.Hear());
     }},

    {"/Matching/reserve",
     [](Evening& mia) {
         // The five seconds let the reservation finish, even if it is lost once. Cancelling then
         // leaves no search behind, so that the next row can start its own. That one stays open on
         // purpose: the row for refreshing merely waits while the client asks by itself.
         SeekMatch(mia);
         mia.Run(5);
         Services().Matching->MatchRequestCancel();
     }},
    {"/Matching/add", &SeekMatch},
    {"/Matching/refresh", [](Evening& mia) { mia.Run(10); }},
    {"/Matching/cancel", [](Evening&) { Services().Matching->MatchRequestCancel(); }},
    {"/Matching/rejoin", [](Evening& mia) { Services().Matching->AttemptRejoin(mia.Hear()); }},
    {"/Matching/rejoindeny",
     [](Evening& mia) {
         // A single prepared answer claims that match 7 is waiting, so that there is something to
         // deny. The denial is sent from within the callback, once the client knows of the match.
         mia.AnswerOnce("/Matching/rejoin", {.Body = R"({"gameReadyPlayerClient": {"matchId": "7"}})"});
         Services().Matching->AttemptRejoin([](auto&&) { Services().Matching->DenyRejoin(); });
     }},

    {"/Beam/social/v3/friends/search",
     [](Evening& mia) { Services().Friends->GetFriendsSearch("Ben", mia.Hear()); }},
    {"/Beam/social/v3/friends/requests",
     [](Evening& mia) { Services().Friends->PostFriendsRequests({mia.Ben}, mia.Hear()); }},
    {"/Beam/social/v3/friends/requests/sent",
     [](Evening& mia) { Services().Friends->GetSentFriendsRequests(mia.Hear()); }},
    {"/Beam/social/v3/friends/requests/cancel",
     [](Evening& mia) { Services().Friends->PostCancelFriendsRequests({mia.Ben}, mia.Hear()); }},
    {"/Beam/social/v3/friends/requests/reject",
     [](Evening& mia) {
         // Ben's request is put straight into the backend, which spares signing on as Ben.
         LocalServer::Relations(mia.Backend).Add(LocalServer::Relations::Kind::Request, mia.Ben, mia.Mia);
         Services().Friends->PostRejectFriendsRequests({mia.Ben}, mia.Hear());
     }},
    {"/Beam/social/v3/friends/requests/accept",
     [](Evening& mia) {
         // A new request, because the one above was used up by the rejection. The friendship that
         // comes of it is what the row for unfriending ends later.
         LocalServer::Relations(mia.Backend).Add(LocalServer::Relations::Kind::Request, mia.Ben, mia.Mia);
         Services().Friends->PostAcceptFriendsRequests({mia.Ben}, mia.Hear());
     }},
    {"/Beam/social/v3/friends", [](Evening&) { Services().Friends->GetFriends(); }},
    {"/Profile/sendChatMessage",
     [](Evening& mia) { Services().Chat->SendChatMessage({mia.Ben, "Hello"}, mia.Hear()); }},
    {"/Matching/respondchallenge",
     [](Evening& mia) { Services().Matching->MatchChallengeRespond(mia.Ben, "decline"); }},
    {"/Matching/requestOpponent",
     [](Evening& mia) { Services().Matching->MatchRequestOpponentOuid(mia.Ben, mia.Hear()); }},
    {"/Matching/spectate",
     [](Evening& mia) { Services().Matching->MatchRequestSpectate(mia.Ben, mia.Hear()); }},
    {"/Matching/dualspectate",
     [](Evening& mia) { Services().Matching->MatchRequestSpectate(mia.Ben, mia.Ben, mia.Hear()); }},
    {"/Beam/social/v3/friends/unfriend",
     [](Evening& mia) { Services().Friends->PostUnfriend({mia.Ben}, mia.Hear()); }},
    {"/Beam/social/v3/friends/block", [](Evening& mia) { Services().Friends->PostBlock({mia.Ben}, mia.Hear()); }},
    {"/Beam/social/v3/friends/unblock", [](Evening& mia) { Services().Friends->PostUnblock({mia.Ben}, mia.Hear()); }},
    {"/Beam/presence/v1/presence",
     [](Evening&) { Services().Presence->SetPresence(Presence::UserPresence::instore); }},

    {"/ServerMessages/fetch", [](Evening& mia) { Services().ServerMessages->Refresh(mia.Hear()); }},
    {"/ServerMessages/setSeen",
     [](Evening& mia) {
         // The message is made within the row and its id is taken from the operator's answer, so
         // the client need not have fetched it before.
         const JsonValue message = BackendCalls::AsOperator(mia.Backend, "message", JsonValue().Set("title", "Hello"));
         Services().ServerMessages->SetSeen(message["id"].AsInt());
     }},
    {"/Analytics/reportingConfig", [](Evening& mia) { Services().Analytics->Refresh(mia.Hear()); }},
    {"/Analytics/clientEvent", [](Evening&) { Services().Analytics->SendEvent(Analytics::EventType::EulaShow); }},
    {"/ErrorReporting/reportingConfig", [](Evening& mia) { Services().ErrorReporting->Refresh(mia.Hear()); }},
    {"/ErrorReporting/reportError",
     [](Evening& mia) { Services().ErrorReporting->SendErrorReport("It rains in", mia.Hear()); }},
    {"/PubsubAuth/", [](Evening& mia) { mia.SwitchTo(mia.Mia); }},
    {"/Analytics/clientEventPA", [](Evening& mia) { mia.SwitchTo(mia.Mia); }},

    {"/Account/orvoDeviceIdLogin", [](Evening& mia) { mia.SwitchTo(mia.Mia); }},
    {"/Account/orvoRefreshSession", [](Evening& mia) { mia.SetClocksForward(LocalServer::Sessions::SecondsToRefresh + 1); }},
    {"/Account/orvoGetAllLegalDocuments",
     [](Evening& mia) {
         OrvoLegalDocumentUtilities::GetAllLegalDocuments(SignOnRequest().AccountEndPoint, "SE", mia.Hear());
     }},
    {"/Account/orvoGetLegalDocumentsForUser",
     [](Evening& mia) {
         OrvoLegalDocumentUtilities::GetLegalDocumentsForUser(SignOnRequest().AccountEndPoint, Services().AuthData(),
                                                              mia.Hear());
     }},
    {"/Account/orvoAcceptLegalDocument",
     [](Evening& mia) {
         OrvoLegalDocumentUtilities::AcceptLegalDocument(SignOnRequest().AccountEndPoint, Services().AuthData(), 1,
                                                         mia.Hear());
     }},
    {"/Account/orvoUsernameAndPasswordLogin",
     [](Evening& mia) {
         Subroutine_OrvoUsernameAndPasswordAuth::DoAuth({"Mia", "Secret12"}, SignOnRequest(), mia.Hear());
     }},
    {"/Account/orvoDeviceIdMap",
     [](Evening& mia) {
         OrvoDeviceIdAuth::MapDeviceIdToAccount(SignOnRequest().AccountEndPoint, Services().AuthData(), mia.Hear());
     }},
    {"/Account/orvoGamecodeLogin",
     [](Evening& mia) {
         // The code must be known to the backend before the client presents it.
         mia.Backend.Change(&LocalServer::StoredState::gamecodes, "abc") = mia.Mia;
         OrvoGamecodeAuth::StartProcess("abc", SignOnRequest(), mia.Hear());
     }},
    {"/Account/orvoLoginTokenLogin",
     [](Evening& mia) { OrvoLoginTokenAuth::StartProcess(mia.Mia, SignOnRequest(), mia.Hear()); }},
    {"/Account/orvoGoogleAndroidLogin",
     [](Evening& mia) { SignOnAtStore(mia, "orvoGoogleAndroidLogin", "serverAuthCode", "Ada"); }},
    {"/Account/orvoGoogleAndroidLinkToSession",
     [](Evening& mia) { SignOnAtStore(mia, "orvoGoogleAndroidLinkToSession", "serverAuthCode", "Mia"); }},
    {"/Account/orvoSteamLogin", [](Evening& mia) { SignOnAtStore(mia, "orvoSteamLogin", "steamId", "Ada"); }},
    {"/Account/orvoSteamLinkToSession",
     [](Evening& mia) { SignOnAtStore(mia, "orvoSteamLinkToSession", "steamId", "Mia"); }},
    {"/AuthDev/",
     [](Evening& mia) {
         // Both sides get the same secret before the process starts.
         mia.Backend.Change(&LocalServer::StoredState::developerSecret) = "open sesame";
         auto settings = Make<AuthDevSettings>();
         settings->DevAuthSecret = "open sesame";
         settings->AccountId = "7";
         Services().FindOrAdd<DevAuth>()->StartProcess(settings, Services().ServicesSettings(),
                                                       Services().Endpoint(EndpointType::AuthDev), mia.Hear());
     }},
    {"/Account/orvoCheckUsername",
     [](Evening& mia) {
         // Nothing is heard from a callback here; the result shows in the state of Checks, which
         // goes into the record. The row stands before Register, which takes the very same name.
         mia.Checks.CheckUsername("Anna");
         mia.Checks.RefreshChecks();
     }},
    {"/Account/orvoCheckEmail",
     [](Evening& mia) {
         // Like the name above, the address is checked before Register uses it.
         mia.Checks.CheckEmail("anna@home");
         mia.Checks.RefreshChecks();
     }},
    {"/Account/orvoUpgradeAccount", &Register},
    {"/Account/orvoTransfer_Phase0", &Link<'M'>},
    {"/Account/orvoTransfer_AcceptLegalDocument", &Link<'B'>},
    {"/Account/orvoTransfer_Phase1", &Link<'T'>},
    {"/Profile/requestOptOut", [](Evening& mia) { Services().Profile->RequestOptOut(mia.Hear()); }},
    {"/Profile/doE3Reset", [](Evening& mia) { Services().Profile->DoE3Reset(mia.Hear()); }},
    {"/Account/deleteDeviceIdMap",
     [](Evening& mia) {
         // The rows before have signed on other accounts, so Mia has to come back first. This row
         // is the last one because it removes the link between the device and her account.
         mia.SwitchTo(mia.Mia);
         OrvoDeviceIdAuth::DeleteDeviceIdMap(SignOnRequest().AccountEndPoint, Services().AuthData(), mia.Hear());
     }},
};

// Only the lines that do.
std::string Differ(const std::string& before, const std::string& now) {
    // Compares lines at the same place. A line that is added early shifts all that follow, so the
    // number of lines is reported first as a hint.
    const std::vector<std::string> a = Text::Split(before, '\n'), b = Text::Split(now, '\n');
    std::string differences = a.size() == b.size() ? "" : "another number of lines\n";
    // The smaller size keeps both indexes in range. The other two limits keep the report readable:
    // it ends with the line that takes it to 1000 characters or more.
    for (size_t i = 0; i < std::min({a.size(), b.size(), size_t{20'000}}) && differences.size() < 1000; i++)
        differences += a[i] == b[i] ? "" : a[i] + " -> " + b[i] + "\n";
    return differences;
}

}  // namespace

TEST(EveryCall, IsMadeOnceHoweverOftenItIsLost) {
    // The outcomes of the undisturbed pass by row, against which the other passes are measured at
    // the same index.
    std::vector<Outcome> usual;
    // Never has to come first, as it fills the list that the other two read.
    for (Break line : {Break::Never, Break::BeforeTheBackend, Break::BehindIt}) {
        // Always the same noon: a new day in between would bring other quests.
        DateTime::AdvanceForTest(DateTime::FromDate(2026, 12, 26, 12) - DateTime::UtcNow());
        // A new evening for each pass, with a backend of its own, so all three start alike. It is
        // made after the clock is set, since signing on already stores times.
        Evening evening(line);
        for (size_t i = 0; i < std::size(Calls); i++) {
            const Outcome outcome = evening.Make(Calls[i]);
            if (line == Break::Never) {
                usual.push_back(outcome);
                continue;
            }
            SCOPED_TRACE(outcome.Call + (line == Break::BehindIt ? ", its answer is lost" : ", it is lost itself"));
            // The player must not notice the loss: the same answers, equally often, and the same
            // dialogs.
            EXPECT_EQ(Differ(usual[i].Told, outcome.Told), "");
            EXPECT_EQ(Differ(usual[i].Client, outcome.Client), "");
            // Shows whether a repeated call was carried out twice, for example by a balance that
            // is too low.
            EXPECT_EQ(Differ(usual[i].Backend, outcome.Backend), "");
            // Later rows build on this one, so after the first failure they would only report what
            // follows from it. A failure within Make stops the test as well.
            if (testing::Test::HasFailure())
                return;
        }
        evening.TakeErrors();
    }
}

// Whoever adds a call to the backend adds a row above.
TEST(EveryCall, HasARow) {
    // Starts with all paths of the backend; what is left after the rows and the exceptions are
    // taken away has no row.
    std::set<std::string> missing = ClientWithBackend().Http.Handlers.Paths();
    // Erasing gives 0 for a path that the backend does not have, and also for one that is listed a
    // second time, so both kinds of mistake fail here.
    for (const Evening::Row& row : Calls)
        EXPECT_EQ(missing.erase(row.Path), 1u) << row.Path;
    // Paths with a wildcard are no single call, and paths outside the services in EndpointType are
    // not the client's calls.
    std::erase_if(missing, [](const std::string& path) {
        return path.ends_with('*') ||
               std::ranges::none_of(DescribeEnum(EndpointType()).Members(), [&](const EnumInfo::Member& service) {
                   // The slashes on both sides make the whole first part count: "/Shop/" fits
                   // "/Shop/fetchCatalog" but not a path that merely begins with the same letters.
                   return path.starts_with("/" + std::string(service.Name) + "/");
               });
    });
    // Compared with an empty set instead of asking for empty(), so that a failure prints the paths
    // that lack a row.
    EXPECT_EQ(missing, std::set<std::string>());
}
