/*
 * Holds the Italian wording of the four legal documents under the code "it". It is data without
 * any logic: one constant that pairs each document key with its full text. The sections match
 * those of the other languages number by number, which lets a maintainer who does not read Italian
 * find the paragraph that belongs to a changed English one.
 */
#include "localserver/documents/LegalTexts.h"

namespace LocalServer {

// The keyword static keeps the name within this source file, so it cannot clash with a name
// elsewhere when the program is linked. The object has namespace scope and is no compile-time
// constant, and the order in which such objects of different source files are set up is not fixed.
// Another file's static initialiser must therefore not count on it. The texts say "tu" to the
// reader, and accented letters such as the "è" in "com'è" need the file to stay in UTF-8.
static const LegalTexts italian("it", {{"EULA", R"(<b>CONTRATTO DI LICENZA</b>

<b>1. Che cosa ricevi</b>
Puoi installare questo gioco sui tuoi dispositivi e giocarci finché vuoi. Il gioco appartiene sempre a chi lo ha creato: tu ricevi il diritto di usarlo.

<b>2. Che cosa non puoi fare</b>
Non vendere il gioco né copie di esso. Non modificarlo per ottenere un vantaggio sugli altri e non lasciare che un programma giochi al posto tuo.

<b>3. Il tuo account</b>
La tua collezione è legata al tuo account. Tieni la password per te: chi la conosce può giocare con le tue carte e darle via.

<b>4. Che cosa non possiamo promettere</b>
Il gioco è fornito così com'è. Correggiamo gli errori appena possibile, ma non possiamo promettere che non ce ne siano.

<b>5. Come finisce</b>
Puoi terminare questo contratto in qualsiasi momento eliminando il gioco. Noi lo terminiamo quando qualcuno infrange le regole più e più volte.
)"},
                                       {"ToS", R"(<b>TERMINI DI SERVIZIO</b>

<b>1. Giocare online</b>
Ti serve una connessione ai nostri server. Ogni tanto sono in manutenzione, e lo annunciamo prima.

<b>2. Acquisti</b>
Ciò che compri arriva subito sul tuo account. Non può essere scambiato con denaro né ceduto ad altri giocatori.

<b>3. Modifiche alle carte</b>
A volte una carta si rivela troppo forte o troppo debole, e la modifichiamo. In quel caso il gioco ti mostra quali carte sono cambiate, e in che cosa.

<b>4. Partite rovinate</b>
Chi rovina il gioco agli altri può perdere l'accesso, per un po' o per sempre.
)"},
                                       {"PP", R"(<b>INFORMATIVA SULLA PRIVACY</b>

<b>1. Che cosa conserviamo</b>
Il tuo nome da giocatore, la tua collezione e i risultati delle tue partite; il tuo indirizzo e-mail solo se ce lo dai.

<b>2. Perché lo conserviamo</b>
Perché tu possa giocare su più dispositivi, incontrare avversari del tuo livello e ricevere aiuto quando qualcosa va storto.

<b>3. Chi lo può vedere</b>
Gli altri giocatori vedono il tuo nome, il tuo titolo e il tuo grado. Non vendiamo i tuoi dati a nessuno.

<b>4. Che cosa puoi fare</b>
Nelle opzioni puoi chiederci in qualsiasi momento di cancellare i tuoi dati. Su richiesta ti diciamo anche che cosa sappiamo di te.
)"},
                                       {"CoC", R"(<b>CODICE DI CONDOTTA</b>

<b>1. Sii gentile</b>
Saluta i tuoi avversari, e perdi con la stessa grazia con cui vinci.

<b>2. Gioca pulito</b>
Non accordarti sui risultati, non condividere l'account e segnala gli errori invece di approfittarne.

<b>3. Scegli bene i nomi</b>
I nomi di giocatori e mazzi li possono leggere tutti. Non devono offendere nessuno.

<b>4. Quando qualcuno non è gentile</b>
Puoi silenziare, bloccare e segnalare altri giocatori. Esaminiamo ogni segnalazione.
)"}});

}  // namespace LocalServer
