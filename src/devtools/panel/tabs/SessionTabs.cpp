/*
 * Draws four pages about the running session: its data and endpoints, server messages, analytics
 * test events and a settings page. The first shows what the services hold at the time of the pass
 * and leaves out what isn't there. Clicks turn straight into service calls, and no answer comes
 * back to the tab; that of the test report goes to the log. Between passes the tab keeps only
 * scroll positions and the analytics text.
 */
#include "devtools/panel/tabs/SessionTabs.h"

#include "base/Log.h"
#include "services/core/Analytics.h"
#include "services/core/ErrorReporting.h"
#include "services/core/ServerMessages.h"
#include "services/core/SourceControlVersion.h"
#include "ui/PlatformUtils.h"
#include "ui/settings/SettingsManager.h"

namespace PanelTabs {

static void DrawSession(const AuthData& session) {
    const std::pair<const char*, FormatArgument> facts[] = {
        {"channel", session.channel},
        {"sessionId", session.sessionId},
        {"sessionType", session.sessionType},
        {"stream", SourceControlVersion::Stream},
        {"majorVersion", SourceControlVersion::MajorVersion},
        {"changelist", SourceControlVersion::GetChangelist()},
        {"version", SourceControlVersion::GetVersionString()},
        {"steamId", session.steamId},
        {"kpiId", session.kpiId},
        {"deviceGrade", session.deviceGrade},
        {"nickname", session.nickname},
        {"bundleUrl", session.quenbrelBundleUrl},
        {"bundleHash", session.quenbrelBundleHash},
        {"buildSetId", session.buildSetId},
    };
    Gui::Label("***AuthData***");
    // Pads each name to 13 characters, so sessionId gets four spaces and the colons line up; a
    // longer name would push its colon out.
    for (const auto& [name, value] : facts)
        Columns(Format("{0,-13}: {1}", name, value));
    Gui::Label("");
    if (Gui::Button("Test Report")) {
        Services().ErrorReporting->SendErrorReport(
            "This is a test error report", [](bool isSent) { Log::Info(Format("Error Report sent: {0}", isSent)); });
    }
}

static void DrawMessage(const ServerMessages::ServerMessageData& message) {
    {
        // The braces end the row after the button, so the cells below stack under it.
        Gui::Row row;
        Cell(200, "ID: {0}", message.id);
        if (Gui::Button("Set Seen", Wide(75)))
            Services().ServerMessages->SetSeen(message.id);
    }
    Cell(200, "Type: {0}", message.messageType);
    Cell(200, "Urgency: {0}", message.messageUrgency);
    Cell(200, "IsUserSpecific: {0}", message.isUserSpecific);
    Cell(200, "Create Time: {0}", message.createdTime);
    Cell(200, "Message Sub Type: {0}", message.subType);
    Cell(200, "Image Key: {0}", message.imageKey);
    if (message.balanceChange) {
        Gui::Label("*** Balance Changes ***");
        for (const auto& change : message.balanceChange->changes)
            Line("  {0}: {1} - {2}", change.cardTypeHash, change.balanceType, FormatEach("{0} ", change.balanceAreas));
    }
    // The list holds copies of the three texts, so the areas work on these and the message itself
    // stays unchanged.
    for (const std::string& text : {message.title, message.message, message.url})
        Gui::TextArea(text, Wide(400));
    Gui::Space(10);
}

void SessionTabs::DrawGUIBasics() {
    Gui::Scroll scroll(_basicsScrollPos);
    {
        Gui::Column session(Wide(450));
        Gui::Space(10);
        if (Services().AuthData())
            DrawSession(*Services().AuthData());
    }
    Gui::Space(10);
    // The session part is already drawn by now, so missing endpoints cost only their own list.
    if (!Services().Endpoints())
        return;
    Gui::Label("***Endpoints***");
    // Walks the enum itself, so a new endpoint type appears here without a change.
    for (EndpointType type : MembersOf<EndpointType>())
        Line("{0}: {1}", type, Services().Endpoint(type));
}

void SessionTabs::DrawGUIServerMessages() {
    Gui::Space(30);
    RefreshButton("Refresh", Services().ServerMessages);
    Gui::Space(10);
    Gui::Scroll scroll(_serverMessagesScrollPos);
    // A copy: one that is seen leaves the list at once.
    for (const auto& message : std::vector(Services().ServerMessages->Messages()))
        DrawMessage(message);
}

void SessionTabs::DrawGUIAnalytics() {
    TextRow("Analaytics Test Data", _analyticsTestData);
    Gui::Scroll scroll(_analyticsScrollPos);
    Gui::Column box(Boxed);
    for (Analytics::EventType type : MembersOf<Analytics::EventType>()) {
        Gui::Row row;
        // The one text above is sent with whichever type is clicked.
        if (Gui::Button("Send", Wide(200)))
            Services().Analytics->SendEvent(type, _analyticsTestData);
        Gui::Label(ToString(type));
    }
}

void SessionTabs::DrawGUISettings() {
    constexpr float Indent = 100;
    Gui::Space(40);
    {
        Gui::Row row;
        Gui::Space(Indent);
        bool isTest = *PlatformUtils::IsSwitchPrototypeTest;
        constexpr const char* Text = "Test The Nintendo Switch Prototype (Changing Requires Restart)";
        // Toggle returns the state after this pass, so a difference means a click: false drawn and
        // true returned stores !false, which is true. Without a click nothing is written.
        if (Gui::Toggle(isTest, Text, Wide(800)) != isTest)
            SettingsManager::Instance()->SetIsSwitchPrototypeTest(!isTest);
    }
    Gui::Space(10);
    Gui::Row row;
    Gui::Space(Indent);
    if (Gui::Button("Reboot", Wide(160)))
        ServicesManager::RebootApplication();
}

}  // namespace PanelTabs
