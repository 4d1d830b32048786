/*
 * Holds the Polish wording of the four legal documents under the code "pl". The keys are the same
 * untranslated ones as in the other languages, and the numbered sections correspond one to one.
 * When a rule changes, the section with the same number is the one to edit here.
 */
#include "localserver/documents/LegalTexts.h"

namespace LocalServer {

// Letters such as "ł", "ę" and "ż" do not exist in Latin-1, so saving this file in that encoding
// would lose them: it has to stay in UTF-8, where each takes two bytes. The reader is addressed in
// the singular, with "twoje" and "możesz" in small letters. Line breaks within a literal reach the
// text unchanged. Each paragraph is therefore typed as one long line, and wrapping it in the
// source would also break it for the reader.
static const LegalTexts polish("pl", {{"EULA", R"(<b>UMOWA LICENCYJNA</b>

<b>1. Co otrzymujesz</b>
Możesz zainstalować tę grę na własnych urządzeniach i grać, jak długo zechcesz. Gra nadal należy do tych, którzy ją stworzyli: otrzymujesz prawo do korzystania z niej.

<b>2. Czego nie wolno</b>
Nie sprzedawaj gry ani jej kopii. Nie zmieniaj jej, by zyskać przewagę nad innymi, i nie pozwalaj, by programy grały za ciebie.

<b>3. Twoje konto</b>
Twoja kolekcja należy do twojego konta. Zachowaj hasło dla siebie: kto je zna, może grać twoimi kartami i się ich pozbyć.

<b>4. Czego nie możemy obiecać</b>
Otrzymujesz grę taką, jaka jest. Naprawiamy błędy tak szybko, jak potrafimy, ale nie możemy obiecać, że ich nie ma.

<b>5. Jak umowa się kończy</b>
Możesz ją zakończyć w każdej chwili, usuwając grę. My kończymy ją, gdy ktoś wielokrotnie łamie zasady.
)"},
                                      {"ToS", R"(<b>WARUNKI KORZYSTANIA</b>

<b>1. Gra przez sieć</b>
Potrzebujesz połączenia z naszymi serwerami. Od czasu do czasu trwa ich konserwacja, o czym uprzedzamy.

<b>2. Zakupy</b>
To, co kupujesz, od razu trafia na twoje konto. Nie można tego wymienić na pieniądze ani przekazać innym graczom.

<b>3. Zmiany kart</b>
Czasem karta okazuje się zbyt silna albo zbyt słaba i wtedy ją zmieniamy. Gra pokaże ci, które karty są inne i pod jakim względem.

<b>4. Zepsuta zabawa</b>
Kto psuje grę innym, może stracić do niej dostęp: na jakiś czas albo na zawsze.
)"},
                                      {"PP", R"(<b>POLITYKA PRYWATNOŚCI</b>

<b>1. Co przechowujemy</b>
Twoją nazwę gracza, kolekcję i wyniki meczów; adres e-mail tylko wtedy, gdy go nam podasz.

<b>2. Po co to przechowujemy</b>
Aby można było grać na kilku urządzeniach, spotykać równych przeciwników i otrzymać pomoc, gdy coś pójdzie nie tak.

<b>3. Kto to widzi</b>
Inni gracze widzą twoją nazwę, tytuł i rangę. Nikomu nie sprzedajemy twoich danych.

<b>4. Co możesz zrobić</b>
W opcjach możesz w każdej chwili poprosić nas o usunięcie swoich danych. Na prośbę powiemy też, co o tobie wiemy.
)"},
                                      {"CoC", R"(<b>ZASADY ZACHOWANIA</b>

<b>1. Bądź życzliwy</b>
Witaj przeciwników i przegrywaj z taką samą klasą, z jaką wygrywasz.

<b>2. Graj uczciwie</b>
Nie ustalaj wyników, nie dziel się kontem i zgłaszaj błędy, zamiast z nich korzystać.

<b>3. Dobrze wybieraj nazwy</b>
Nazwy graczy i talii czytają wszyscy. Nie mogą nikogo obrażać.

<b>4. Gdy ktoś nie jest życzliwy</b>
Możesz wyciszać, blokować i zgłaszać innych graczy. Sprawdzamy każde zgłoszenie.
)"}});

}  // namespace LocalServer
