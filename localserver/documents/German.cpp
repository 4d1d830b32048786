/*
 * Holds the German wording of the four legal documents under the code "de", with the same keys and
 * numbered sections as the other languages. The text makes statements about the game itself:
 * purchases arrive at once, the game shows which cards have changed, and the options offer the
 * erasing of data. Whoever changes such a behaviour has to adapt the sentence here and its
 * counterpart in each other language.
 */
#include "localserver/documents/LegalTexts.h"

namespace LocalServer {

// The reader is addressed with the informal "du", also in the legal parts, and the imperatives
// follow from it: "Verkaufe", "Behalte", "Sprich". A sentence with "Sie" would break the tone.
// Umlauts and "ß" stand in the strings as they are and rely on UTF-8 for source and program alike.
// Bold tags enclose each title and each heading, 4 titles and 17 headings in all, and an unclosed
// one could make the paragraph after it bold too.
static const LegalTexts german("de", {{"EULA", R"(<b>LIZENZVERTRAG</b>

<b>1. Was du bekommst</b>
Du darfst dieses Spiel auf deinen eigenen Geräten installieren und spielen, solange du möchtest. Es gehört weiterhin denen, die es gemacht haben: Du bekommst das Recht, es zu benutzen.

<b>2. Was du nicht darfst</b>
Verkaufe weder das Spiel noch Kopien davon. Verändere es nicht, um dir einen Vorteil zu verschaffen, und lass keine Programme für dich spielen.

<b>3. Dein Konto</b>
Deine Sammlung gehört zu deinem Konto. Behalte dein Passwort für dich: Wer es kennt, kann mit deinen Karten spielen und sie weggeben.

<b>4. Was wir nicht versprechen können</b>
Du bekommst das Spiel so, wie es ist. Wir beheben Fehler, so schnell wir können, aber wir können nicht versprechen, dass es keine gibt.

<b>5. Wie der Vertrag endet</b>
Du kannst ihn jederzeit beenden, indem du das Spiel löschst. Wir beenden ihn, wenn jemand immer wieder gegen die Regeln verstößt.
)"},
                                      {"ToS", R"(<b>NUTZUNGSBEDINGUNGEN</b>

<b>1. Online spielen</b>
Dafür brauchst du eine Verbindung zu unseren Servern. Von Zeit zu Zeit werden sie gewartet, und wir kündigen das vorher an.

<b>2. Käufe</b>
Was du kaufst, kommt sofort auf dein Konto. Es kann weder gegen Geld eingetauscht noch an andere weitergegeben werden.

<b>3. Änderungen an Karten</b>
Manchmal erweist sich eine Karte als zu stark oder zu schwach, und wir ändern sie. Dann zeigt dir das Spiel, welche Karten anders sind und in welcher Hinsicht.

<b>4. Verdorbene Spiele</b>
Wer anderen das Spiel verdirbt, kann den Zugang verlieren, für eine Weile oder für immer.
)"},
                                      {"PP", R"(<b>DATENSCHUTZERKLÄRUNG</b>

<b>1. Was wir speichern</b>
Deinen Spielernamen, deine Sammlung und die Ergebnisse deiner Matches; deine E-Mail-Adresse nur, wenn du sie uns gibst.

<b>2. Warum wir es speichern</b>
Damit du auf mehreren Geräten spielen kannst, gleich starke Gegner triffst und Hilfe bekommst, wenn etwas schiefgeht.

<b>3. Wer es zu sehen bekommt</b>
Andere Spieler sehen deinen Namen, deinen Titel und deinen Rang. Wir verkaufen deine Daten an niemanden.

<b>4. Was du tun kannst</b>
In den Optionen kannst du uns jederzeit bitten, deine Daten zu löschen. Auf Wunsch sagen wir dir auch, was wir über dich wissen.
)"},
                                      {"CoC", R"(<b>VERHALTENSREGELN</b>

<b>1. Sei freundlich</b>
Grüße deine Gegner, und verliere so anständig, wie du gewinnst.

<b>2. Spiel fair</b>
Sprich keine Ergebnisse ab, teile dein Konto mit niemandem und melde Fehler, statt sie auszunutzen.

<b>3. Wähle deine Namen mit Bedacht</b>
Die Namen von Spielern und Decks kann jeder lesen. Sie dürfen niemanden beleidigen.

<b>4. Wenn jemand nicht freundlich ist</b>
Du kannst andere Spieler stummschalten, blockieren und melden. Wir sehen uns jede Meldung an.
)"}});

}  // namespace LocalServer
