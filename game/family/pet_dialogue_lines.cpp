#include "game/family/pet_dialogue.h"

/// All that the dog says. The player's replies are spoken, so they come from the few that his voice has. A changed
/// first opening forgets how often it was heard.
namespace KelboGame::Family {

using enum PetDialogue::PetTopic;
using Exchange = PetDialogue::Exchange;

namespace {

constexpr const char *Tell = "Haan, zaroor batao.", *CameToSeeYou = "Bas tumse milne aaya tha.",
                     *LetUsRest = "Thoda aaram karte hain.", *ComeAlong = "Haan, mere saath chalo.",
                     *StayClose = "Haan, paas hi rehna.", *Practise = "Bahut achha, practice karte raho.",
                     *WhereTo = "Aage kahan chalein?", *DriveWell = "Haan, dhyan se chalaunga";

constexpr const char *ListenLater = "Baad mein aaram se sununga.", *NotYet = "Abhi nahi, thodi der mein.",
                     *Busy = "Kaam hai, baad mein milta hoon.", *NoDrive = "Aaj gaadi park hi rahegi.",
                     *PlayLater = "Thoda baad mein khelenge.", *Stay = PetDialogue::StayHere;

constexpr int Leave = 1, Trick = 2;
constexpr bool Soft = true;

// clang-format off
const std::vector<Exchange> Winter{
    {Rest, {"Dhoop ka yeh tukda kitna garam hai. Do minute yahin baithein?"},
     LetUsRest, "Bas itni si dhoop mein meri poori sardi nikal jaati hai.",
     Busy, "Jaldi aana. Dhoop khisak jaati hai, main nahi.", 0, Soft},
    {Play, {"Sardi mein mere panje thande pad gaye. Ek kartab dekhoge?"},
     Practise, "Practice se panje garam, taareef se dil garam!",
     PlayLater, "Theek hai. Tab tak panje pet ke neeche chhupa leta hoon.", Trick},
    {Outing, {"Aaj hawa badi thandi hai. Gaadi tak aapke saath aaun?"},
     ComeAlong, "Chalo! Dhoop wali seat meri.",
     NoDrive, "Achha hai. Rajai bhi toh ek sawaari hai."},
    {WalkTogether, {"Thandi hawa mein bhi aapki khushboo mil rahi hai. Paas hi chalun?"},
     StayClose, "Itna paas ki thandi hawa beech mein na aaye.",
     Stay, "Ruk gaya. Meri naak aapko door tak dekh legi."},
    {WaitHere, {"Panje thande ho gaye. Aap aage jaoge toh main yahin ruk jaun?"},
     ComeAlong, "Achha! Chalte rahenge toh panje bhi garam rahenge.",
     Stay, "Yahin gol ho kar baith gaya. Jaldi lautna.", Leave, Soft},
    {Window, {"Kabhi sheeshe par meri saans ki dhund dekhi hai? Gol sa nishaan banta hai!"},
     Tell, "Ek gola, do bindi, ek naak. Bas, aapki tasveer taiyaar!",
     ListenLater, "Koi baat nahi. Dhund phir bana lunga."},
    {RideRest, {"Bahar thandi hawa hogi. Main seat par simat kar thodi der chup rahun?"},
     Tell, "Toh suno: seat garam hai, naak thandi, aur main khush.",
     ListenLater, "Achha. Ab main chup, aur poonch mera kambal.", Leave, Soft},
};

const std::vector<Exchange> Spring{
    {Company, {"Basant mein meri naak ko itna kaam milta hai! Ek khushboo ki kahani sunoge?"},
     Tell, "Pehle genda, phir mitti, phir padosi ka paratha. Kahani khatam, bhookh shuru!",
     ListenLater, "Koi jaldi nahi. Meri naak kuch nahi bhoolti."},
    {Play, {"Titli hawa mein mudti hai toh meri poonch bhi mudti hai. Mera kartab dekhoge?"},
     Practise, "Titli se seekh raha hoon. Woh fees bhi nahi leti!",
     PlayLater, "Tab tak titli ke saath practice karta hoon.", Trick},
    {Outing, {"Basant ki sair par gaadi le jaoge? Main bhi gaadi tak saath chalun?"},
     ComeAlong, "Chalo! Har phool ke paas brake lagana.",
     NoDrive, "Theek hai. Aaj gamlon ki sair kar leta hoon."},
    {WalkTogether, {"Phoolon ki mehak idhar kheenchti hai. Main aapke kadmon ke paas hi rahun?"},
     StayClose, "Phool baad mein. Pehle aapke joote.",
     Stay, "Ruka hoon. Yahan phool bhi hain aur chhaaon bhi."},
    {WaitHere, {"Gaadi tak chalun ya yahin ruk kar chidiyon ki chahchahaat sunun?"},
     ComeAlong, "Aata hoon! Chidiyan kal bhi yahi gaana gaayengi.",
     Stay, "Achha. Aapke liye ek gaana yaad kar lunga.", Leave},
    {Window, {"Raaste ke pedon par nayi pattiyan dhoondhun? Meri nazar badi tez hai!"},
     Tell, "Ek, do, bahut saari! Meri ginti yahin tak aati hai.",
     ListenLater, "Theek hai. Main chupchaap ginta rahunga."},
    {Route, {"Agar aage do raaste milein, meri naak kis taraf jaana chahegi, pata hai?"},
     WhereTo, "Jis taraf se pakodon ki khushboo aaye!",
     ListenLater, "Theek hai. Naak raasta yaad rakhegi."},
};

const std::vector<Exchange> Summer{
    {Food, {"Garmi mein meri katori jaldi yaad aati hai. Aapko bhi pyaas lagi?"},
     LetUsRest, "Pehle paani, phir chhaaon, phir aap. Isi line mein!",
     NotYet, "Theek hai. Katori aur main, dono intezaar karenge.", 0, Soft},
    {Rest, {"Zameen garam lage toh panjon ko bhi chhutti chahiye. Thoda sustaayein?"},
     LetUsRest, "Chaaron panje chhutti par. Poonch bhi.",
     Busy, "Aap jao. Main chhaaon mein aapki jagah rakhta hoon.", 0, Soft},
    {Outing, {"Garmi mein lambi daud ka mann nahi. Gaadi tak saath chal sakta hoon?"},
     ComeAlong, "Bas gaadi tak! Uske baad hawa khud aayegi.",
     NoDrive, "Achha. Aaj pankhe ke neeche ki sair."},
    {WalkTogether, {"Dhoop mein aapki parchhaai mere aage chalti hai. Uske paas chalun?"},
     StayClose, "Aapki parchhaai meri chhatri hai.",
     Stay, "Ruk gaya. Apni parchhaai yahin chhod jaate toh achha tha."},
    {WaitHere, {"Jeebh bahar aa gayi hai. Aap chaho toh main sair yahin rok doon?"},
     ComeAlong, "Theek hai! Jeebh aage, main peeche.",
     Stay, "Shukriya, malik. Jeebh andar, main chhaaon mein.", Leave, Soft},
    {Window, {"Garmi ki dhoop mein panje ki parchhaai dekhi? Baithe-baithe ek high-five doon?"},
     Practise, "Dekha? Parchhaai ne bhi taali bajayi!",
     PlayLater, "Theek hai. Panja taiyaar rahega.", Trick},
    {Route, {"Aaj ki sair mein thandi jagah chunne ka mauka mile toh kahan chalein?"},
     WhereTo, "Jahan ped bade hon aur kulfi wala khada ho!",
     ListenLater, "Theek hai. Tab tak khidki ki hawa chalegi."},
};

const std::vector<Exchange> Monsoon{
    {Company, {"Pehli baarish mein geeli mitti ki khushboo aapko bhi pehchaan aati hai?"},
     Tell, "Thoda ped, thoda purana biscuit, aur thodi si meri khushi.",
     ListenLater, "Koi baat nahi. Baarish phir aayegi, main bhi."},
    {Praise, {"Badal garjein toh mere kaan khade ho jaate hain. Aap mujhse milne aaye?"},
     CameToSeeYou, "Ab badal garje toh garje. Aap yahin ho.",
     Busy, "Theek hai. Badal bhi toh aate-jaate rehte hain.", 0, Soft},
    {Outing, {"Baarish aa gayi toh sair gaadi mein achhi lagegi. Main gaadi tak aaun?"},
     ComeAlong, "Chalo! Wiper ke saath main bhi sar hilaunga.",
     NoDrive, "Theek hai, aaj boondein yahin se ginunga."},
    {WalkTogether, {"Baarish ki awaaz mein bhi aapke joote pehchaan leta hoon. Saath chalun?"},
     StayClose, "Aap gaddhe se bacho, main gaddhe mein chalunga!",
     Stay, "Ruka hoon. Jooton ki chhap-chhap sunta rahunga."},
    {WaitHere, {"Geeli mitti ki mehak aa rahi hai. Aap jao toh main yahin ruk jaun?"},
     ComeAlong, "Aaya! Mitti mere panjon par saath chalegi.",
     Stay, "Achha. Yahan soonghne ko bahut kuch hai.", Leave},
    {Window, {"Do boondein sheeshe par daud lagaayein toh kaun jeetegi, bataun?"},
     Tell, "Moti wali! Arre, dono mil gayin. Barabar!",
     ListenLater, "Theek hai. Main akela hi taali bajata hoon."},
    {RideRest, {"Chhat par boondon ki tap-tap kitni pyaari lagti hai. Chup hokar sunein?"},
     Tell, "Tap-tap matlab so jao. Tap-tap-tap matlab abhi so jao.",
     ListenLater, "Shhh. Ab boondein bol rahi hain.", Leave, Soft},
};

const std::vector<Exchange> Autumn{
    {Play, {"Sookha patta panje se chhoote toh karr-karr karta hai. Mera panja dekhoge?"},
     Practise, "Suna? Karr-karr mere liye taaliyan hain!",
     PlayLater, "Theek hai. Patton ka dher yahin rahega, main bhi.", Trick},
    {Company, {"Patjhad ki shaam mein aapke kadam door se sunai dete hain. Mere liye aaye?"},
     CameToSeeYou, "Mujhe pata tha! Patton ne pehle hi bata diya.",
     Busy, "Jao. Lautoge toh patte khabar kar denge."},
    {Outing, {"Patton wale raaste ki sair ka mann hai. Pehle gaadi tak aapke saath aaun?"},
     ComeAlong, "Chalo! Raaste ka sabse bada patta mera.",
     NoDrive, "Achha. Patte toh ghar tak khud aa jaate hain."},
    {WalkTogether, {"Patton ki khad-khad mein mere kadam kho jaate hain. Kareeb chalun?"},
     StayClose, "Do ki khad-khad suno toh samajhna, main saath hoon.",
     Stay, "Ruk gaya. Ab sirf aapki khad-khad sununga."},
    {WaitHere, {"Udta patta dekhun ya aapke saath gaadi tak chalun?"},
     ComeAlong, "Aapke saath! Patta toh mudkar bhi nahi dekhta.",
     Stay, "Achha. Patta neeche aaya toh pakad lunga.", Leave},
    {Window, {"Hawa mein ghoomta patta dekho toh meri poonch yaad aayegi. Socha hai kyun?"},
     Tell, "Kyunki dono bina wajah ghoomte hain!",
     ListenLater, "Sochte rehna. Jawaab meri poonch mein hai."},
    {Route, {"Patjhad ki sair mein mera manpasand mod kaunsa hoga, andaaza hai?"},
     WhereTo, "Jo mod ghar se door ho aur khaane ke paas!",
     ListenLater, "Theek hai. Mod aayega toh bhaunk dunga."},
};
// clang-format on

}

const std::array<std::vector<Exchange>, 5> PetDialogue::Seasons{Winter, Spring, Summer, Monsoon, Autumn};

// clang-format off
const std::vector<Exchange> PetDialogue::Everyday{
    {Food, {"Malik, aaj khana kab milega?",
            "Katori mujhe dekh rahi hai. Khaali aankhon se!",
            "Rasoi se khushboo aayi, par katori tak nahi pahunchi.",
            "Dadi ne kaha thoda aur. Maine suna bahut aur!",
            "Roti gol hoti hai. Main bhi gol hone ko taiyaar hoon.",
            "Mere pet ne kuch kaha. Aapne bhi suna?"},
     CameToSeeYou, "Khaali haath? Chalo, aap bhi chaloge.",
     NotYet, "Thodi der matlab ek roti jitni, ya do?", 0, Soft},
    {Outing, {"Mujhe gaadi mein ghumane kab le jaoge?",
              "Malik, aaj aapke saath ghoomne jaana hai!",
              "Chalo na, thodi sair karte hain!",
              "Aaj chhoti si drive? Main aaram se baithunga.",
              "Gaadi ki chabi lao na, bahar ghoomne chalte hain!",
              "Park tak chaloge? Wahan ki hawa achhi lagti hai."},
     ComeAlong, "Main aa raha hoon. Gaadi tak saath chalo!",
     NoDrive, "Theek hai, aaj yahin aaram karunga."},
    {Company, {"Malik, thodi der mere paas bhi baitho na.",
               "Aap kaafi der se dikhe nahi. Main gin raha tha.",
               "Yahan do ki jagah hai. Ek toh main hoon.",
               "Aapke joote kehte hain aap door se aaye ho. Mere liye?",
               "Ghar mein sabko kaam hai. Aapko bhi?"},
     CameToSeeYou, "Poonch ruk nahi rahi. Isse mat poochho kyun!",
     Busy, "Theek hai. Main aapki jagah garam rakhta hoon."},
    {Play, {"Aaj kuch khelein? Meri poonch ready hai!",
            "Naya kartab socha hai. Pehle aap baith jao!",
            "Gend kho gayi. Par main toh hoon!",
            "Ek kartab dekh lo, phir chahe mana kar dena.",
            "Panje mein khujli hai. High-five se jaati hai!"},
     Practise, "Practice toh roz hoti hai. Dekhne wale kabhi-kabhi milte hain!",
     PlayLater, "Baad mein matlab aaj hi, na?", Trick},
    {Rest, {"Thoda thak gaya hoon. Yahin aaram karein?",
            "Subah se teen billiyan dekhi. Ab aankhein thak gayin.",
            "Yeh kona sabse achha hai. Aap bhi aa jao.",
            "Jamhaai aa gayi. Ab aapko bhi aayegi, dekhna.",
            "Lete-lete bhi chowkidaari ho jaati hai. Dikhaun?"},
     LetUsRest, "Aa jao. Bas poonch par mat baithna.",
     Busy, "Aap kaam karo. Aaram main dono ka kar lunga.", 0, Soft},
    {Praise, {"Malik, aaj thoda pyaar bhi kar do na!",
              "Aaj ek bhi joota nahi chabaya. Koi kuch kahega?",
              "Doodh wale par sirf ek baar bhaunka. Shareef hoon na?",
              "Kaan ke peeche khujli hai. Wahan aapka haath pahunchta hai.",
              "Kal raat poore ghar ki rakhwali ki. Sote hue bhi!"},
     CameToSeeYou, "Isse achhi taareef nahi hoti. Ek baar phir bolo!",
     Busy, "Theek hai. Pyaar udhaar raha."},
    {WalkTogether, {"Aapke saath chala toh hoon. Gaadi tak paas hi rahun?"},
     StayClose, "Paas hi hoon. Aapki parchhaai se bhi paas.",
     Stay, "Ruk gaya. Nazar aap par hi rahegi."},
    {WaitHere, {"Aap akele jaana chaho toh bol dena. Main yahin ruk jaun?"},
     ComeAlong, "Bas yahi sunna tha!",
     Stay, "Ruk jaata hoon. Lautoge toh sabse pehle main milunga.", Leave, Soft},
    {WalkGame, {"Saath chalte-chalte ek kartab ki fursat hai?"},
     Practise, "Chalte-chalte practice! Padosi bhi dekh rahe hain.",
     Stay, "Ruk gaya. Yeh bhi toh ek kartab hai.", Trick},
    {Window, {"Window se kitni cheezein dikh rahi hain!",
              "Woh dekho, ek aur kutta! Usne bhi mujhe dekha!",
              "Har khamba ek akhbaar hai. Kaash padhne rukte!",
              "Hawa mere kaan mein kuch keh rahi hai. Bataun?"},
     Tell, "Ek gaay, do cycle, teen samose. Sab yaad hai!",
     ListenLater, "Theek hai. Tab tak main aapke liye bhi dekh leta hoon."},
    {Route, {"Malik, kahan ghumane le ja rahe ho?",
             "Yeh mod naya hai, ya meri naak purani?",
             "Naak kehti hai seedha. Aap kya kehte ho?",
             "Lamba wala raasta lena. Jaldi kisko hai?"},
     WhereTo, "Kahin bhi. Bas raaste mein samose hon!",
     ListenLater, "Theek hai. Surprise bhi achha hota hai."},
    {RideRest, {"Main baith gaya. Aaram se chalao, malik.",
                "Seat naram hai, aankhein bhaari. Jhatka mat dena.",
                "Poonch andar, panje andar. Ab thoda so lun?"},
     LetUsRest, "Aap sadak dekho, main sapne.",
     ListenLater, "Hmm. Pahunch jaayein toh jaga dena.", 0, Soft},
};

const Exchange PetDialogue::Boarded{
    PetTopic::Boarded, {"Main baith gaya. Chalo, sair par!",
                        "Taiyaar hoon, malik. Aaram se chalna!",
                        "Main aa gaya. Ab hum saath ghoomenge!"},
    DriveWell, "Panje seat par hain. Ab aapki baari, malik!",
    ListenLater, "Main apni jagah par hoon. Aap aage dekho."};
const Exchange PetDialogue::SpeedWarning{
    Speed, {"Malik, bahut tez chala rahe ho! Thoda dheere!"},
    DriveWell, "Aapne sun liya, bas. Raftaar kam hogi toh saans loonga.",
    ListenLater, "Theek hai, pehle sadak dekho. Main simat kar baitha hoon.", 0, Soft};
const Exchange PetDialogue::ImpactWarning{
    Impact, {"Sambhal ke malik, mujhe darr lag gaya!"},
    DriveWell, "Aapki awaaz sun li. Main apni seat par hoon.",
    ListenLater, "Pehle raasta sambhalo. Main yahin baitha hoon.", 0, Soft};
const Exchange PetDialogue::Settled{
    PetTopic::Settled, {"Shukriya, ab aaram se baith sakta hoon."},
    DriveWell, "Ab panje seat par aaram se tik rahe hain.",
    ListenLater, "Haan, ab main sukoon se baithunga."};
// clang-format on

/// High-five, jump, flip, and the paw of a passenger.
const std::array<std::array<const char*, 4>, 5> PetDialogue::TrickResponses{{
    {"Aapki hatheli kitni garam hai!", "Ek chhalaang mein thande panje bhi garam!",
     "Ek pal aasman neeche tha. Ab chaaron panje phir garam!", "Yeh lo garam panja! Baaki teen seat par hain."},
    {"Panja mila! Titli jitna halka tha na?", "Uchhal kar dekha toh bagiya aur badi lagti hai!",
     "Meri phirki dekh kar titli bhi chakkar kha jaaye!", "Khidki ka nazara baad mein. Pehle seat se meri high-five!"},
    {"Panja mila! Garmi mein itna sa khel hi kaafi hai.", "Dekha meri chhalaang? Ab zara saans le loon.",
     "Garmi mein ek hi gulati bahut hai!", "Yeh lo panja. Garmi mein baithe-baithe hi khel achha hai!"},
    {"Yeh lo panja! Baarish aaye toh bhi apni dosti pakki.", "Chhalaang dekhi? Gaddhe mein paani hota toh seedha paar!",
     "Gulati mein toh mere kaanon ne bhi chakkar laga liya!",
     "Ek panja aapke liye. Boondein ginne ko do kaan ab bhi khaali hain!"},
    {"Patte se halki high-five thi na meri?", "Patta ude ya mera panja, meri chhalaang pehchaan gaye?",
     "Hawa mein patta ghoome, zameen par main!", "Seat se panja mila! Ab patton ki taraf meri nazar."},
}};

}
