/*
 * Holds the Spanish wording of the four legal documents under the code "es". One text serves all
 * regions, because the shortening in LegalTexts::Get makes "es-ES" and "es-MX" the same two
 * letters. As in the other languages, the licence agreement has five numbered sections, and the
 * terms, the privacy policy and the code of conduct have four each.
 */
#include "localserver/documents/LegalTexts.h"

namespace LocalServer {

// The reader is addressed as "tú", and commands are in the matching form: "No vendas", "No
// compartas", "Elige". The accent can carry meaning, since "tú" is "you" and "tu" is "your", so it
// must survive each edit, and the file must stay in UTF-8. The literals hold plain text with bold
// tags for title and headings. A less-than sign or an ampersand in a new sentence could be taken
// for markup where the text is shown. The last line break before each closing parenthesis is part
// of the document.
static const LegalTexts spanish("es", {{"EULA", R"(<b>ACUERDO DE LICENCIA</b>

<b>1. Lo que recibes</b>
Puedes instalar este juego en tus propios dispositivos y jugar todo el tiempo que quieras. El juego sigue siendo de quienes lo crearon: tú recibes el derecho a usarlo.

<b>2. Lo que no puedes hacer</b>
No vendas el juego ni copias de él. No lo modifiques para tener ventaja sobre los demás ni dejes que un programa juegue en tu lugar.

<b>3. Tu cuenta</b>
Tu colección pertenece a tu cuenta. No compartas tu contraseña: quien la conozca puede jugar con tus cartas y deshacerse de ellas.

<b>4. Lo que no podemos prometer</b>
Recibes el juego tal como es. Corregimos los errores en cuanto podemos, pero no podemos prometer que no haya ninguno.

<b>5. Cómo termina</b>
Puedes terminar este acuerdo en cualquier momento si borras el juego. Nosotros lo terminamos cuando alguien incumple las reglas una y otra vez.
)"},
                                       {"ToS", R"(<b>CONDICIONES DEL SERVICIO</b>

<b>1. Jugar en línea</b>
Necesitas conexión con nuestros servidores. De vez en cuando están en mantenimiento, y lo anunciamos antes.

<b>2. Compras</b>
Lo que compras llega enseguida a tu cuenta. No se puede cambiar por dinero ni pasar a otros jugadores.

<b>3. Cambios en las cartas</b>
A veces una carta resulta demasiado fuerte o demasiado débil, y la cambiamos. Entonces el juego te muestra qué cartas son distintas y en qué.

<b>4. Partidas arruinadas</b>
Quien arruine el juego a los demás puede perder el acceso, por un tiempo o para siempre.
)"},
                                       {"PP", R"(<b>POLÍTICA DE PRIVACIDAD</b>

<b>1. Lo que guardamos</b>
Tu nombre de jugador, tu colección y los resultados de tus partidas; tu correo electrónico solo si nos lo das.

<b>2. Por qué lo guardamos</b>
Para que puedas jugar en varios dispositivos, encontrar rivales de tu nivel y recibir ayuda cuando algo salga mal.

<b>3. Quién puede verlo</b>
Los demás jugadores ven tu nombre, tu título y tu rango. No vendemos tus datos a nadie.

<b>4. Lo que puedes hacer</b>
En las opciones puedes pedirnos en cualquier momento que borremos tus datos. Si lo pides, también te decimos qué sabemos de ti.
)"},
                                       {"CoC", R"(<b>CÓDIGO DE CONDUCTA</b>

<b>1. Sé amable</b>
Saluda a tus rivales, y pierde con la misma elegancia con la que ganas.

<b>2. Juega limpio</b>
No acuerdes resultados, no compartas tu cuenta e informa de los errores en vez de aprovecharlos.

<b>3. Elige bien los nombres</b>
Todos pueden leer los nombres de jugadores y mazos. No deben ofender a nadie.

<b>4. Cuando alguien no es amable</b>
Puedes silenciar, bloquear y denunciar a otros jugadores. Revisamos cada denuncia.
)"}});

}  // namespace LocalServer
