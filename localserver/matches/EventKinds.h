#pragma once

#include <cstdint>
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

    std::string_view Name;
    std::span<const Words> Texts;
    // The player builds a deck for the event, which is free.
    bool HasOwnDecks = false;
    // Played against the computer.
    bool IsSolo = false;
    const char* Image = "";
    // In days after the beginning of Monday.
    int64_t RegistrationStart = 0;
    int64_t Start = 0;
    int64_t RegistrationEnd = End;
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

inline constexpr EventKind EventKinds[] = {
    {.Name = "table", .Texts = TableTexts, .IsSolo = true},
    {.Name = "lanterns", .Texts = LanternTexts, .HasOwnDecks = true, .IsSolo = true, .Image = "lanterns"},
    {.Name = "weekend", .Texts = TableTexts, .RegistrationStart = 2, .Start = 4, .RegistrationEnd = 6},
};

// The first ones take turns, one a week. The last one is closed on most days, so it comes only when it is asked for.
inline constexpr int64_t KindsInTurn = 2;

}  // namespace LocalServer
