/*
 * Encloses a request's own fields in two tokens; opening() lets a subclass put its transaction
 * token or 0 before them.
 */
#include "service/server/IRequest.h"

#include "base/Fields.h"
#include "enum/server/SpeakerEnum.h"

void IRequest::message(Fields& f) {
    int speaker = SpeakerEnum::CLIENT_SPEAKER;
    f.i8(protocolID);
    f.i8(speaker);
    f.i8(header);
    f.token();
    opening(f);
    fields(f);
    f.token();
}

void ITransactionRequest::opening(Fields& f) {
    f.i32(token);
}

void ITokenlessRequest::opening(Fields& f) {
    // When decoding, the number read here is discarded.
    int none = 0;
    f.i32(none);
}
