/*
 * Holds the English wording of four legal documents: licence agreement, terms of service, privacy
 * policy and code of conduct. They are filed under the keys EULA, ToS, PP and CoC, next to the
 * language code. The other languages in this folder use the same keys and the same numbered
 * sections, so a change of substance here concerns them as well.
 */
#include "localserver/documents/LegalTexts.h"

namespace LocalServer {

// Raw string literals keep line breaks and blank lines just as they are typed. The title follows
// the opening parenthesis at once, because a line break there would put an empty line above it,
// and the break before the closing parenthesis belongs to the text. Quotes need no backslash, but
// a closing parenthesis directly followed by a quote would end the literal. The section numbers
// are typed by hand, so a new section in the middle means renumbering those after it.
static const LegalTexts english("en", {{"EULA", R"(<b>LICENCE AGREEMENT</b>

<b>1. What you get</b>
You may install this game on your own devices and play it for as long as you like. The game still belongs to those who made it: what you get is the right to use it.

<b>2. What you may not do</b>
Do not sell the game or copies of it. Do not change it to gain an advantage over others, and do not let programs play in your place.

<b>3. Your account</b>
Your collection belongs to your account. Keep your password to yourself, because whoever knows it can play with your cards, and give them away.

<b>4. What we cannot promise</b>
You get the game as it is. We repair faults as soon as we can, but we cannot promise that there are none.

<b>5. How it ends</b>
You can end this agreement at any time by deleting the game. We end it when somebody breaks its rules again and again.
)"},
                                       {"ToS", R"(<b>TERMS OF SERVICE</b>

<b>1. Playing online</b>
You need a connection to our servers. Now and then they rest for maintenance, and we announce that beforehand.

<b>2. Purchases</b>
What you buy goes to your account at once. It cannot be exchanged for money or passed on to other players.

<b>3. Changes to cards</b>
Sometimes a card turns out to be too strong or too weak, and we change it. When that happens, the game shows you which cards are different, and in what way.

<b>4. Spoiled games</b>
Whoever spoils the game for others may lose access to it, for a while or for good.
)"},
                                       {"PP", R"(<b>PRIVACY POLICY</b>

<b>1. What we store</b>
Your player name, your collection and the results of your matches; your e-mail address only if you give it to us.

<b>2. Why we store it</b>
So that you can play on several devices, meet opponents of your own strength, and get help when something goes wrong.

<b>3. Who gets to see it</b>
Other players see your name, your title and your rank. We sell your data to nobody.

<b>4. What you can do</b>
In the options you can ask us at any time to erase your data. We also tell you on request what we know about you.
)"},
                                       {"CoC", R"(<b>CODE OF CONDUCT</b>

<b>1. Be kind</b>
Greet your opponents, and lose as gracefully as you win.

<b>2. Play fair</b>
Do not arrange results, do not share accounts, and report faults instead of making use of them.

<b>3. Choose your names well</b>
The names of players and decks are there for everybody to read. They must not insult anybody.

<b>4. When somebody is not kind</b>
You can mute, block and report other players. We look at every report.
)"}});

}  // namespace LocalServer
