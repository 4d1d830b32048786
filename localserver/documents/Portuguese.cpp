/*
 * Holds the Portuguese wording of the four legal documents under the code "pt". LegalTexts::Get
 * shortens an accepted language to its first two letters, so "pt-BR" and "pt-PT" both come down to
 * this code, and a separate wording for one of the two countries could not be told apart by it.
 * The sections follow the same numbering as in the other languages.
 */
#include "localserver/documents/LegalTexts.h"

namespace LocalServer {

// The wording is Brazilian: the reader is "você", and verbs and possessives stand in the third
// person, as in "Guarde sua senha". New sentences should keep to this form and not mix in "tu".
// The tilde and cedilla in words like "coleção" are typed directly, which requires UTF-8. Each
// pair starts with the key and ends with the text, and a blank line separates the sections within
// it, so a section can be moved along with its heading.
static const LegalTexts portuguese("pt", {{"EULA", R"(<b>CONTRATO DE LICENÇA</b>

<b>1. O que você recebe</b>
Você pode instalar este jogo nos seus próprios aparelhos e jogar por quanto tempo quiser. O jogo continua sendo de quem o criou: você recebe o direito de usá-lo.

<b>2. O que você não pode fazer</b>
Não venda o jogo nem cópias dele. Não o modifique para ter vantagem sobre os outros e não deixe um programa jogar no seu lugar.

<b>3. Sua conta</b>
Sua coleção pertence à sua conta. Guarde sua senha só para você: quem a conhece pode jogar com as suas cartas e se desfazer delas.

<b>4. O que não podemos prometer</b>
Você recebe o jogo como ele é. Corrigimos os erros assim que podemos, mas não podemos prometer que não haja nenhum.

<b>5. Como termina</b>
Você pode encerrar este contrato a qualquer momento apagando o jogo. Nós o encerramos quando alguém quebra as regras várias vezes.
)"},
                                          {"ToS", R"(<b>TERMOS DE SERVIÇO</b>

<b>1. Jogar online</b>
Você precisa de uma conexão com os nossos servidores. De vez em quando eles entram em manutenção, e avisamos antes.

<b>2. Compras</b>
O que você compra chega na hora à sua conta. Não pode ser trocado por dinheiro nem passado a outros jogadores.

<b>3. Mudanças nas cartas</b>
Às vezes uma carta se mostra forte ou fraca demais, e nós a mudamos. Então o jogo mostra quais cartas estão diferentes, e em quê.

<b>4. Partidas estragadas</b>
Quem estraga o jogo dos outros pode perder o acesso, por um tempo ou para sempre.
)"},
                                          {"PP", R"(<b>POLÍTICA DE PRIVACIDADE</b>

<b>1. O que guardamos</b>
Seu nome de jogador, sua coleção e os resultados das suas partidas; seu e-mail, só se você nos der.

<b>2. Por que guardamos</b>
Para que você possa jogar em vários aparelhos, encontrar adversários do seu nível e receber ajuda quando algo der errado.

<b>3. Quem pode ver</b>
Os outros jogadores veem seu nome, seu título e seu ranque. Não vendemos seus dados a ninguém.

<b>4. O que você pode fazer</b>
Nas opções, você pode pedir a qualquer momento que apaguemos seus dados. Se pedir, também contamos o que sabemos sobre você.
)"},
                                          {"CoC", R"(<b>CÓDIGO DE CONDUTA</b>

<b>1. Seja gentil</b>
Cumprimente seus adversários e perca com a mesma elegância com que ganha.

<b>2. Jogue limpo</b>
Não combine resultados, não compartilhe sua conta e relate os erros em vez de se aproveitar deles.

<b>3. Escolha bem os nomes</b>
Todos podem ler os nomes de jogadores e baralhos. Eles não devem ofender ninguém.

<b>4. Quando alguém não é gentil</b>
Você pode silenciar, bloquear e denunciar outros jogadores. Analisamos cada denúncia.
)"}});

}  // namespace LocalServer
