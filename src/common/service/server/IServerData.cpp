/*
 * Passes a stored record's id to Fields, after two tokens and before a third.
 */
#include "service/server/IServerData.h"

#include "base/Fields.h"

void IServerData::persisted(Fields& f, std::string& id) {
    f.token();
    f.token();
    f.str(id);
    f.token();
}
