/*
 * Supplies the legal texts of the game in Turkish: the licence, the terms of service, the privacy
 * policy and the code of conduct. It is nearly all data, held by a single static object that hands
 * a language code and the four texts to the constructor of LegalTexts. That happens during static
 * initialization, and since the object has internal linkage, the constructor is the one way by
 * which the texts reach the rest of the program.
 */
#include "localserver/documents/LegalTexts.h"

namespace LocalServer {

// The texts are raw strings, so line breaks and blank lines are part of them as typed. Each title
// follows the opening parenthesis at once, because a line break there would become the first
// character of the text. A closing parenthesis directly followed by a quotation mark ends a text,
// so that pair must not occur inside one. EULA, ToS, PP and CoC are keys and stay untranslated
// when the wording changes.
static const LegalTexts turkish("tr", {{"EULA", R"(<b>LİSANS SÖZLEŞMESİ</b>

<b>1. Ne elde ediyorsun</b>
Bu oyunu kendi cihazlarına kurabilir ve istediğin kadar oynayabilirsin. Oyun onu yapanlara ait olmaya devam eder: sen onu kullanma hakkını elde edersin.

<b>2. Ne yapamazsın</b>
Oyunu veya kopyalarını satma. Başkalarına üstünlük sağlamak için onu değiştirme ve programların senin yerine oynamasına izin verme.

<b>3. Hesabın</b>
Koleksiyonun hesabına aittir. Parolanı kimseyle paylaşma: onu bilen herkes kartlarınla oynayabilir ve onları elden çıkarabilir.

<b>4. Neye söz veremeyiz</b>
Oyunu olduğu gibi alırsın. Hataları elimizden geldiğince çabuk düzeltiriz, ama hiç hata olmadığına söz veremeyiz.

<b>5. Nasıl sona erer</b>
Oyunu silerek bu sözleşmeyi istediğin zaman sona erdirebilirsin. Biri kuralları tekrar tekrar çiğnerse biz sona erdiririz.
)"},
                                       {"ToS", R"(<b>HİZMET KOŞULLARI</b>

<b>1. Çevrim içi oynamak</b>
Sunucularımıza bağlanman gerekir. Ara sıra bakıma alınırlar ve bunu önceden duyururuz.

<b>2. Satın alımlar</b>
Satın aldıkların hemen hesabına geçer. Parayla değiştirilemez ve başka oyunculara devredilemez.

<b>3. Kart değişiklikleri</b>
Bazen bir kart fazla güçlü veya fazla zayıf çıkar ve onu değiştiririz. O zaman oyun sana hangi kartların, ne bakımdan değiştiğini gösterir.

<b>4. Bozulan oyunlar</b>
Başkalarının oyununu bozan kişi, bir süreliğine veya tamamen erişimini kaybedebilir.
)"},
                                       {"PP", R"(<b>GİZLİLİK POLİTİKASI</b>

<b>1. Ne saklıyoruz</b>
Oyuncu adını, koleksiyonunu ve maçlarının sonuçlarını; e-posta adresini ise yalnızca bize verirsen.

<b>2. Neden saklıyoruz</b>
Birden çok cihazda oynayabilmen, kendi gücünde rakiplerle karşılaşman ve bir şey ters gittiğinde yardım alabilmen için.

<b>3. Kim görebilir</b>
Diğer oyuncular adını, unvanını ve rütbeni görür. Verilerini kimseye satmayız.

<b>4. Ne yapabilirsin</b>
Seçeneklerden istediğin zaman verilerini silmemizi isteyebilirsin. İstersen hakkında ne bildiğimizi de söyleriz.
)"},
                                       {"CoC", R"(<b>DAVRANIŞ KURALLARI</b>

<b>1. Nazik ol</b>
Rakiplerini selamla ve kazandığın kadar zarif kaybet.

<b>2. Dürüst oyna</b>
Sonuçlar üzerinde anlaşma, hesabını paylaşma ve hatalardan yararlanmak yerine onları bildir.

<b>3. Adları iyi seç</b>
Oyuncu ve deste adlarını herkes okuyabilir. Kimseye hakaret etmemelidirler.

<b>4. Biri nazik değilse</b>
Diğer oyuncuları sessize alabilir, engelleyebilir ve şikâyet edebilirsin. Her şikâyete bakarız.
)"}});

}  // namespace LocalServer
