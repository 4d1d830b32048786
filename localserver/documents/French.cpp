/*
 * Holds the French wording of the four legal documents under the code "fr". Keys, order and
 * numbering follow the English text: five sections in the licence agreement and four in each of
 * the other three. The keys stay untranslated, since they name the kind of document and not its
 * title, so "PP" stands before "POLITIQUE DE CONFIDENTIALITÉ".
 */
#include "localserver/documents/LegalTexts.h"

namespace LocalServer {

// Accented letters are typed directly into ordinary narrow strings, so this file has to be saved
// and compiled as UTF-8, or the titles come out garbled. In UTF-8 an "é" takes two bytes, which
// makes the size of a text larger than its number of letters. The reader is addressed as "vous"
// throughout, and a new sentence should keep to that. French sets a space before a colon and a
// semicolon, so those spaces are no typing slips. Apostrophes, as in "l'utiliser", need no escape
// within double quotes.
static const LegalTexts french("fr", {{"EULA", R"(<b>CONTRAT DE LICENCE</b>

<b>1. Ce que vous recevez</b>
Vous pouvez installer ce jeu sur vos propres appareils et y jouer aussi longtemps que vous le souhaitez. Il appartient toujours à ceux qui l'ont créé : vous recevez le droit de l'utiliser.

<b>2. Ce qui est interdit</b>
Ne vendez ni le jeu ni des copies du jeu. Ne le modifiez pas pour prendre l'avantage sur les autres, et ne laissez pas un programme jouer à votre place.

<b>3. Votre compte</b>
Votre collection est liée à votre compte. Gardez votre mot de passe pour vous : quiconque le connaît peut jouer avec vos cartes et s'en défaire.

<b>4. Ce que nous ne pouvons pas promettre</b>
Le jeu est fourni tel quel. Nous corrigeons les erreurs dès que possible, mais nous ne pouvons pas promettre qu'il n'y en a aucune.

<b>5. Fin du contrat</b>
Vous pouvez y mettre fin à tout moment en supprimant le jeu. Nous y mettons fin lorsque quelqu'un enfreint les règles à plusieurs reprises.
)"},
                                      {"ToS", R"(<b>CONDITIONS D'UTILISATION</b>

<b>1. Jouer en ligne</b>
Il vous faut une connexion à nos serveurs. Ils sont parfois en maintenance, et nous l'annonçons à l'avance.

<b>2. Achats</b>
Ce que vous achetez arrive aussitôt sur votre compte. Cela ne peut être ni échangé contre de l'argent ni cédé à d'autres joueurs.

<b>3. Modifications des cartes</b>
Il arrive qu'une carte se révèle trop forte ou trop faible, et nous la modifions. Le jeu vous montre alors quelles cartes ont changé, et en quoi.

<b>4. Matchs gâchés</b>
Quiconque gâche le jeu des autres peut en perdre l'accès, pour un temps ou pour toujours.
)"},
                                      {"PP", R"(<b>POLITIQUE DE CONFIDENTIALITÉ</b>

<b>1. Ce que nous conservons</b>
Votre nom de joueur, votre collection et les résultats de vos matchs ; votre adresse e-mail seulement si vous nous la donnez.

<b>2. Pourquoi nous le conservons</b>
Pour que vous puissiez jouer sur plusieurs appareils, rencontrer des adversaires de votre niveau et obtenir de l'aide en cas de problème.

<b>3. Qui peut le voir</b>
Les autres joueurs voient votre nom, votre titre et votre rang. Nous ne vendons vos données à personne.

<b>4. Ce que vous pouvez faire</b>
Dans les options, vous pouvez à tout moment nous demander d'effacer vos données. Sur demande, nous vous disons aussi ce que nous savons de vous.
)"},
                                      {"CoC", R"(<b>CODE DE CONDUITE</b>

<b>1. Soyez aimable</b>
Saluez vos adversaires, et perdez avec autant d'élégance que vous gagnez.

<b>2. Jouez franc jeu</b>
N'arrangez pas de résultats, ne partagez pas votre compte, et signalez les erreurs au lieu d'en profiter.

<b>3. Choisissez bien vos noms</b>
Tout le monde peut lire les noms des joueurs et des decks. Ils ne doivent insulter personne.

<b>4. Quand quelqu'un n'est pas aimable</b>
Vous pouvez rendre muets, bloquer et signaler d'autres joueurs. Nous examinons chaque signalement.
)"}});

}  // namespace LocalServer
