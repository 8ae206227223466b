/*
 * Turns word lists held as plain strings into a lookup that says what one token of a message
 * means: which intents, which topics, how pleasant. The lists are split once, on the first
 * look_up, into a hash map of whole words and a list of stems tried one after another. look_up
 * gathers the matches from both, so one token can carry several meanings at once. The three
 * yes-or-no tests use sets of their own, each built on its first call. Tokens are compared as they
 * come, so the caller must hand them over in lower case.
 */
#include "minds/CogLexicon.h"

#include "base/numbers.h"
#include "base/text.h"

#include <unordered_map>
#include <unordered_set>

namespace CogLexicon {

namespace {

// "привет*" stands for every word that begins so, "пока~" counts only in a message of a few words. ё is written е.
struct Row { const char *tag, *words; };

// A word may stand in more than one list: "hate" is a complaint here and, through BAD_WORDS,
// unpleasant as well.
constexpr Row INTENT_WORDS[] = {
    {"greet",
        "привет* здаров* здравствуй* здрасте здрасьте салют хай хеллоу йоу hi hello hey hiya howdy greetings hola "
        "sup yo"},
    {"bye",
        "пока~ прощай* свидан* гудбай бай увидимся bye goodbye cya farewell gn"},
    {"thanks",
        "спасиб* благодар* мерси сенкс thanks thank thx ty"},
    {"help_request",
        "помог* помощ* помоч* подскаж* подсказк* объясн* застрял* непонятно help assist stuck hint hints"},
    {"advice",
        "совет* рекоменд* посоветуй* стоит advice recommend* suggest* tip tips should"},
    {"brag",
        "победил* выиграл* рекорд* лучший лучшая хвастаюсь прокачал* достиг* won winning record crushed champion* "
        "unbeatable smashed achieved unlocked"},
    {"complain",
        "достал* бесит* ужас* лагает* лаг сломал* сломан* баг* несправедлив* обидно надоел* устал* бесполезн* слив* "
        "hate awful broken bug bugs sucks terrible unfair annoying lag laggy worst crash* useless unlucky"},
    {"joke",
        "лол кек хах* ахах* хаха* ржу* ржак* хехе хихи шутк* шучу прикол* анекдот* смешн* lol lmao rofl haha* hehe "
        "xd jk joke* funny"},
    {"flirt",
        "красотк* милаш* милая милый симпатичн* обожаю целую обнимаю котик зайка солнышко нравишься влюбил* кокетк* "
        "целоват* cute beautiful gorgeous handsome pretty babe darling kiss* hug*"},
    {"insult",
        "дурак* дура идиот* тупой тупая тупица тупые лох лохи ненавижу заткнись заткни* придурок урод* мразь кретин* "
        "дебил* нуб нубы бездарн* ничтожеств* чмо отстой* idiot* stupid dumb shut loser* moron* trash noob noobs "
        "pathetic fool jerk scum bastard"},
};

constexpr Row TOPIC_WORDS[] = {
    {"base",
        "баз* станц* колони* base colony outpost"},
    {"metal",
        "метал* руд* metal ore"},
    {"water",
        "вод* h2o water ice лед"},
    {"energy",
        "энерг* солнечн* energy power solar"},
    {"raid",
        "набег* пират* raid* pirate*"},
    {"research",
        "исследов* технолог* research tech"},
    {"fleet",
        "флот* корабл* эскадр* fleet ship ships"},
    {"vessa",
        "весса* vessa"},
    {"rating",
        "рейтинг* топ rank rating leaderboard"},
    {"clan",
        "клан* гильд* clan guild"},
    {"star",
        "звезд* галакт* систем* star stars galaxy system"},
    {"trade",
        "торг* рынок обмен* продам куплю trade market sell buy"},
};

// One match in the good words gives 0.7, one in the bad words -0.7, so a single match does not
// reach the ends of the range.
constexpr double PLEASANT = 0.7;
constexpr const char* GOOD_WORDS =
    "хорош* отличн* класс* круто супер здорово прекрасн* замечательн* рад рада радост* счастлив* нравится люблю "
    "красив* молодец мощн* вау ура прикольн* лучш* good great awesome nice cool amazing excellent happy glad best "
    "perfect fantastic love wow win";
constexpr const char* BAD_WORDS =
    "плох* ужас* ненавиж* грустн* печальн* злой злюсь бесит* отстой* сломан* сломал* проблем* ошибк* баг* жаль "
    "обидно страшн* боюсь провал* проигр* потерял* bad hate awful terrible sad angry broken bug* problem* fail* "
    "worse worst sucks annoying unfair scared afraid lost";

// Written without apostrophes, so "dont" is found and "don't" is not. Some of these, such as "не"
// and "not", are stop words too: code that drops stop words before testing for negation loses it.
constexpr const char* NEGATORS = "не ни нет без not no never dont doesnt isnt wasnt cant cannot wont";
constexpr const char* QUESTION_WORDS =
    "как что где когда почему зачем кто сколько какой какая какое какие куда откуда how what where when why who "
    "which whats hows can could is are";
constexpr const char* STOP_WORDS =
    "и в во не что он на я с со как а то все она так его но да ты к у же вы за бы по только ее мне было вот от меня "
    "еще нет о из ему теперь когда даже ну ли если уже или ни быть был до вас там потом себя ничего ей может они тут "
    "где есть надо для мы тебя их чем была сам без тоже себе под будет тогда кто этот того потому этого какой здесь "
    "один мой тем чтобы сейчас были куда зачем при два об другой после над тот через эти нас про всего них какая "
    "много три эту моя свою этой перед том такой им всегда the a an is are was were be been am i you he she it we "
    "they me my your his her its our their this that these those of in on at to for with and or but not do does did "
    "have has had will would can could so as if then than too very just from by about what how where when why who "
    "which there here";

// The limit itself still counts as few: "пока~" is heard in a message of 3 tokens and ignored in
// one of 4.
constexpr size_t FEW = 3;                              // tokens in a message


struct Sense {
    Text intent, topic;                                // one of them, or a value
    double value = 0;
    bool only_in_short = false;
};

// Whole words are found by hash. Stems have to be walked through in full, because a token may
// begin with more than one of them.
struct Lexicon {
    std::unordered_map<Text, std::vector<Sense>, NameHash> words;
    std::vector<std::pair<Text, Sense>> stems;

    // Files each word of the list with its own copy of the sense. The last character decides where
    // it goes: "*" is cut off and the rest becomes a stem, "~" is cut off and the rest becomes a
    // whole word with only_in_short set, and a word without a mark is kept as it stands. A word
    // can carry only one of the two marks.
    void add(const char* list, const Sense& sense) {
        for (const Text& word : text::split(list, " ")) {
            // back() needs at least one character, so the lists must not yield empty words. Keep
            // single spaces between words, also where two string pieces join.
            const std::string_view whole = word;
            Sense own = sense;
            own.only_in_short = whole.back() == '~';
            if (whole.back() == '*') stems.emplace_back(whole.substr(0, whole.size() - 1), own);
            else words[own.only_in_short ? Text(whole.substr(0, whole.size() - 1)) : word].push_back(own);
        }
    }
};

const Lexicon& lexicon() {
    static const Lexicon built = [] {
        Lexicon made;
        // Intents and topics go in with value 0: a word gets a pleasantness only by standing in
        // the good or bad list too.
        for (const Row& row : INTENT_WORDS) made.add(row.words, {row.tag, {}, 0});
        for (const Row& row : TOPIC_WORDS) made.add(row.words, {{}, row.tag, 0});
        made.add(GOOD_WORDS, {{}, {}, PLEASANT});
        made.add(BAD_WORDS, {{}, {}, -PLEASANT});
        return made;
    }();
    return built;
}

using Words = std::unordered_set<Text, NameHash>;

// No marks are understood here: a "*" or "~" in such a list would become part of the word.
Words set_of(const char* list) {
    const std::vector<Text> words = text::split(list, " ");
    return {words.begin(), words.end()};
}

}


// Collects every sense that fits, whole words first, then stems. "заткнись" matches as a whole
// word and again through the stem "заткни", so "insult" is listed twice.
Meaning look_up(const Text& token, size_t tokens) {
    Meaning meaning;
    auto take = [&](const Sense& sense) {
        // Leaves before found is set, so a token whose only sense is meant for short messages
        // counts as unknown in a longer one.
        if (sense.only_in_short && tokens > FEW) return;
        meaning.found = true;
        meaning.val += sense.value;
        if (!sense.intent.empty()) meaning.intents.push_back(sense.intent);
        if (!sense.topic.empty()) meaning.topics.push_back(sense.topic);
    };
    if (auto known = lexicon().words.find(token); known != lexicon().words.end())
        for (const Sense& sense : known->second) take(sense);
    for (const auto& [stem, sense] : lexicon().stems)
        if (text::starts(token, stem)) take(sense);
    // Values add up over the matches: two pleasant ones would make 1.4 and are cut to 1.
    meaning.val = clamp(meaning.val, -1.0, 1.0);
    return meaning;
}

bool is_stop_word(const Text& token) {
    static const Words words = set_of(STOP_WORDS);
    return words.contains(token);
}

bool is_negator(const Text& token) {
    static const Words words = set_of(NEGATORS);
    return words.contains(token);
}

bool is_question_word(const Text& token) {
    static const Words words = set_of(QUESTION_WORDS);
    return words.contains(token);
}

}
