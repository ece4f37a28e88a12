#pragma once

#include <string>
#include <vector>

#include "client/core/Singleton.h"
#include "client/resources/LoadTicket.h"
#include "engine/math/Types.h"
#include "engine/object/Ref.h"

namespace client {

class ArrowRenderer;

/// The two arrows that point from one cell of a fight to another. Whatever number is none of theirs is passed over.
class FightArrowManager : public Singleton<FightArrowManager> {
public:
    /// Makes both arrows from the templates of a head and of a segment, unless they exist.
    void CreateArrow(const std::vector<std::string>& ArrowsPath);
    void ActiveArrows(int nType, bool state);
    /// Shows it, too.
    void SetArrowPos(int nType, glm::vec3 start, glm::vec3 end);

private:
    /// Null for a number that has none.
    ArrowRenderer* Find(int nType) const;
    bool LoadParts(ArrowRenderer& arrow, const std::vector<std::string>& paths);

    std::vector<engine::Ref<ArrowRenderer>> mArrows;
    std::vector<LoadTicket> mLoads;
};

}  // namespace client
