/*
 * Steps the list `pages` by one entry at a time, and a press at either end changes nothing.
 */
#pragma once

#include "client/lists/CustomerDragAndDrop.h"

namespace client {

/// The pages of the tutorial, which two buttons turn.
class ImageGuide : public engine::Component {
public:
    engine::Ref<CustomerDragAndDrop> pages;

    void Left() const {
        if (const int page = pages->GetSelectIndex(); page > 0) pages->SetIndexAndMove(page - 1);
    }
    // The maximum is itself a page: if it is 2, page 1 turns to 2 and page 2 stays.
    void Right() const {
        if (const int page = pages->GetSelectIndex(); page < pages->GetMaxIndex()) pages->SetIndexAndMove(page + 1);
    }

private:
    BOOST_DESCRIBE_CLASS(ImageGuide, (Component), (pages, Left, Right), (), ())
};

}  // namespace client
