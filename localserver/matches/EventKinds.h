/*
 * Holds the fixed table of weekly events: their schedule, their texts in nine languages, and
 * whether they are solo or let players build decks. Each entry of the table points to an array of
 * texts, and the run rules are matched to those texts by position. The schedule counts days from
 * Monday, so it fits whichever week an event is held in. Other code picks an entry by its name or
 * its place, so names and order both carry meaning.
 */
#pragma once

#include <cstdint>
#include <iterator>
#include <span>
#include <string_view>

namespace LocalServer {

// The events that there are.
struct EventKind {
    struct Words {
        const char* Language;
        const char* Title;
        const char* Text;
    };

    // Matched exactly by `EventRuns::ChooseKind` and sent to clients as the eventKey, so a new
    // name changes both.
    std::string_view Name;
    // A view of a static array, which it does not own. Position i has to be in the same language
    // as `RunRules[i]`.
    std::span<const Words> Texts;
    // The player builds a deck for the event, which is free.
    bool HasOwnDecks = false;
    // Played against the computer.
    bool IsSolo = false;
    const char* Image = "";
    // In days after the beginning of Monday.
    int64_t RegistrationStart = 0;
    // Decks are handed out for matches from this day on, while runs can be bought sooner if
    // registration starts earlier.
    int64_t Start = 0;
    // The entry and further runs can be bought up to this moment. By default that is possible for
    // as long as the event lasts.
    int64_t RegistrationEnd = End;
    // The beginning of the next Monday. It is static, so all kinds share it and none can set its
    // own.
    static constexpr int64_t End = 7;
};

inline constexpr EventKind::Words TableTexts[] = {
    {"en", "Kitchen Table Cup", "Take one of the decks on the table and win seven matches before you lose three."},
    {"de", "Küchentisch-Pokal", "Nimm eines der Decks vom Tisch und gewinne sieben Matches, bevor du drei verlierst."},
    {"es", "Copa de la Cocina", "Elige uno de los mazos de la mesa y gana siete partidas antes de perder tres."},
    {"fr", "Coupe de la Cuisine", "Prenez un des decks sur la table et gagnez sept matchs avant d'en perdre trois."},
    {"it", "Coppa della Cucina", "Prendi uno dei mazzi sul tavolo e vinci sette partite prima di perderne tre."},
    {"pl", "Puchar Kuchni", "Weź jedną z talii ze stołu i wygraj siedem meczów, zanim przegrasz trzy."},
    {"pt", "Copa da Cozinha", "Pegue um dos baralhos da mesa e vença sete partidas antes de perder três."},
    {"ru", "Кухонный кубок", "Возьмите одну из колод со стола и выиграйте семь матчей раньше, чем проиграете три."},
    {"tr", "Mutfak Kupası", "Masadaki destelerden birini al ve üç maç kaybetmeden yedi maç kazan."},
};

// Keeps the languages in the order of `TableTexts`; a line out of place would be shown with run
// rules in another language.
inline constexpr EventKind::Words LanternTexts[] = {
    {"en", "Lantern Walk", "Build a small deck of cheap cards and find your way past seven opponents."},
    {"de", "Laternenlauf", "Baue ein kleines Deck aus billigen Karten und komm an sieben Gegnern vorbei."},
    {"es", "Paseo de Faroles", "Construye un mazo pequeño de cartas baratas y supera a siete rivales."},
    {"fr", "Marche aux Lanternes", "Bâtissez un petit deck de cartes bon marché et passez sept adversaires."},
    {"it", "Marcia delle Lanterne", "Crea un piccolo mazzo di carte economiche e supera sette avversari."},
    {"pl", "Marsz z Latarniami", "Zbuduj małą talię z tanich kart i miń siedmiu przeciwników."},
    {"pt", "Passeio das Lanternas", "Monte um baralho pequeno de cartas baratas e passe por sete adversários."},
    {"ru", "Шествие с фонарями", "Соберите небольшую колоду из дешёвых карт и пройдите мимо семи противников."},
    {"tr", "Fener Yürüyüşü", "Ucuz kartlardan küçük bir deste kur ve yedi rakibi geç."},
};

// Explains the runs of each event, in the order of the texts above.
inline constexpr const char* RunRules[] = {
    "A run ends with the seventh win or the third loss. You can play five runs, and all their wins count for your "
    "rank.",
    "Ein Lauf endet mit dem siebten Sieg oder der dritten Niederlage. Du kannst fünf Läufe spielen, und alle Siege "
    "darin zählen für deinen Rang.",
    "Una serie termina con la séptima victoria o la tercera derrota. Puedes jugar cinco series, y todas sus victorias "
    "cuentan para tu puesto.",
    "Un parcours se termine à la septième victoire ou à la troisième défaite. Vous pouvez en jouer cinq, et toutes "
    "leurs victoires comptent pour votre rang.",
    "Una serie finisce con la settima vittoria o la terza sconfitta. Puoi giocare cinque serie, e tutte le loro "
    "vittorie contano per il tuo posto.",
    "Wyprawa kończy się siódmą wygraną lub trzecią porażką. Możesz odbyć pięć wypraw, a o twoim miejscu decydują "
    "wszystkie wygrane.",
    "Uma jornada termina com a sétima vitória ou a terceira derrota. Você pode jogar cinco jornadas, e todas as "
    "vitórias delas contam para a sua posição.",
    "Поход заканчивается седьмой победой или третьим поражением. Можно пройти пять походов, и все победы в них "
    "определяют ваше место.",
    "Bir seri yedinci galibiyetle ya da üçüncü yenilgiyle biter. Beş seri oynayabilirsin; sıranı hepsindeki "
    "galibiyetler belirler.",
};
// `RunRules` is read at the position of each text, so a shorter table would be read past its end.
// Only the lengths are compared here: a wrong order still compiles.
static_assert(std::size(RunRules) == std::size(TableTexts) && std::size(RunRules) == std::size(LanternTexts));

// `EventRuns::ChooseKind` stores the place in this array, so after a reordering a stored number
// means another event. The weekend event opens registration on Wednesday (2), starts on Friday (4)
// and closes registration when Sunday begins (6), while its matches go on to the end of Sunday.
inline constexpr EventKind EventKinds[] = {
    {.Name = "table", .Texts = TableTexts, .IsSolo = true},
    {.Name = "lanterns", .Texts = LanternTexts, .HasOwnDecks = true, .IsSolo = true, .Image = "lanterns"},
    {.Name = "weekend", .Texts = TableTexts, .RegistrationStart = 2, .Start = 4, .RegistrationEnd = 6},
};

// The first ones take turns, one a week. The last one is closed on most days, so it comes only when it is asked for.
inline constexpr int64_t KindsInTurn = 2;

}  // namespace LocalServer
