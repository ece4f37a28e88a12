#pragma once

#include <map>
#include <string>
#include <vector>

#include "client/resources/LoadTicket.h"
#include "engine/math/Types.h"
#include "engine/object/Ref.h"

namespace engine {
class Node;
}  // namespace engine

namespace client {

class CallKnightLogic;

/// A card draw, as the scripts describe it. A state is the grade of a card, from 0.
struct CardResult {
    /// The state of the large card.
    int callState = 0;
    std::vector<int> cardStates;
    /// The state that a card changes to; 0 for no change.
    std::vector<int> changeStates;
    /// 0 for a character.
    std::vector<int> itemFlags;
    /// 0 for a draw of characters.
    int callType = 0;
};

/// Dresses the scene for one result: pictures on the backs of the cards, magic circles behind them, and effects in
/// hidden slots. All of it is loaded in the background, and what has not come when the next result is there, or when
/// the scene goes, does not come any more.
class CardDraw {
public:
    CardDraw(CallKnightLogic& scene, CardResult result);

    /// The card turns into a better one; the first is 1.
    void ChangeCardBackTextureAndFaZhen(int nIndex);

private:
    using Nodes = std::vector<engine::Ref<engine::Node>>;
    struct Circle {
        int effect;
        glm::vec3 position, scale;
    };

    void LoadFirstCardTextureAndFaZhen();
    void LoadCardBackListFaZhen();
    void LoadCardBackListTexture();
    void InitCardBack();
    void CreateNodeEffect();
    void LoadCardBackBeforeEffect();
    void LoadItemCallEffect();

    Circle CircleOf(bool isItem, int grade) const;
    void LoadCircle(std::size_t card, const Circle& circle);
    /// `withPlace` also lays it out for the cards of this draw.
    void LoadPicture(const std::vector<std::string>& pictures, int grade, std::size_t card, bool withPlace = true);
    /// Into a slot that hides until the scripts show it.
    void LoadCardEffect1(int effect, const Nodes& slots, std::size_t slot, glm::vec3 scale);
    /// The line is for an asset that is missing or no template.
    void LoadEffect(const std::string& path, const Nodes& slots, std::size_t slot, glm::vec3 scale,
                    const std::string& line, bool hides);
    /// The entry; an empty value, after an error line, beyond the end of the list.
    template <class T>
    static T At(const std::vector<T>& list, std::size_t index, const char* name);

    CallKnightLogic& mScene;
    CardResult mResult;
    // By card: what comes late for one that has become a better one does not count any more.
    std::map<std::size_t, std::string> mPictures;
    std::map<std::size_t, LoadTicket> mCircles;
    std::vector<LoadTicket> mLoads;
};

}  // namespace client
