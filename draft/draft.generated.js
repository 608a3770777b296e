// Generated from draft.proto by scripts/generate-draft.mjs. Don't edit.
/*eslint-disable block-scoped-var, id-length, no-control-regex, no-magic-numbers, no-mixed-operators, no-prototype-builtins, no-redeclare, no-shadow, no-var, sort-vars, default-case, jsdoc/require-param*/
import $protobuf from "./protobuf.ts";

const $Reader = $protobuf.Reader, $Writer = $protobuf.Writer, $util = $protobuf.util;
const $Object = $util.global.Object, $undefined = $util.global.undefined, $Error = $util.global.Error, $RangeError = $util.global.RangeError, $Array = $util.global.Array;

const $root = $protobuf.roots["draft"] || ($protobuf.roots["draft"] = {});

const vesk = $root.vesk = (() => {

    const vesk = {};

    vesk.bm = (function() {

        const bm = {};

        bm.draft = (function() {

            const draft = {};

            draft.model = (function() {

                const model = {};

                model.BMVideoProjectModel = (function() {

                    const BMVideoProjectModel = function (properties) {
                        this.trackAssets = [];
                        this.audioAssets = [];
                        this.stickerAssets = [];
                        this.subtitleStickerAssets = [];
                        this.subTrackAssets = [];
                        this.compTextAssets = [];
                        this.videoEffects = [];
                        this.compoundEffectAssets = [];
                        this.templateAssets = [];
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    BMVideoProjectModel.prototype.majorVersion = 0;
                    BMVideoProjectModel.prototype.minorVersion = 0;
                    BMVideoProjectModel.prototype.aspectRatio = $undefined;
                    BMVideoProjectModel.prototype.trackAssets = $util.emptyArray;
                    BMVideoProjectModel.prototype.audioAssets = $util.emptyArray;
                    BMVideoProjectModel.prototype.stickerAssets = $util.emptyArray;
                    BMVideoProjectModel.prototype.subtitleStickerAssets = $util.emptyArray;
                    BMVideoProjectModel.prototype.subTrackAssets = $util.emptyArray;
                    BMVideoProjectModel.prototype.compTextAssets = $util.emptyArray;
                    BMVideoProjectModel.prototype.videoEffects = $util.emptyArray;
                    BMVideoProjectModel.prototype.compoundEffectAssets = $util.emptyArray;
                    BMVideoProjectModel.prototype.templateAssets = $util.emptyArray;
                    BMVideoProjectModel.prototype.keptLooks = $undefined;

                    BMVideoProjectModel.create = function(properties) {
                        return new BMVideoProjectModel(properties);
                    };

                    BMVideoProjectModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.majorVersion != null && $Object.hasOwnProperty.call(message, "majorVersion"))
                            writer.uint32(8).int32(message.majorVersion);
                        if (message.minorVersion != null && $Object.hasOwnProperty.call(message, "minorVersion"))
                            writer.uint32(16).int32(message.minorVersion);
                        if (message.aspectRatio != null && $Object.hasOwnProperty.call(message, "aspectRatio"))
                            $root.vesk.bm.draft.model.Rational.encode(message.aspectRatio, writer.uint32(26).fork(), _depth + 1).ldelim();
                        if (message.trackAssets != null && message.trackAssets.length)
                            for (let i = 0; i < message.trackAssets.length; ++i)
                                $root.vesk.bm.draft.model.BMVideoTrackAssetModel.encode(message.trackAssets[i], writer.uint32(34).fork(), _depth + 1).ldelim();
                        if (message.audioAssets != null && message.audioAssets.length)
                            for (let i = 0; i < message.audioAssets.length; ++i)
                                $root.vesk.bm.draft.model.BMVideoAudioAssetModel.encode(message.audioAssets[i], writer.uint32(42).fork(), _depth + 1).ldelim();
                        if (message.stickerAssets != null && message.stickerAssets.length)
                            for (let i = 0; i < message.stickerAssets.length; ++i)
                                $root.vesk.bm.draft.model.BMVideoAnimatedSubAssetModel.encode(message.stickerAssets[i], writer.uint32(50).fork(), _depth + 1).ldelim();
                        if (message.subtitleStickerAssets != null && message.subtitleStickerAssets.length)
                            for (let i = 0; i < message.subtitleStickerAssets.length; ++i)
                                $root.vesk.bm.draft.model.BMSubtitleStickerAssetModel.encode(message.subtitleStickerAssets[i], writer.uint32(58).fork(), _depth + 1).ldelim();
                        if (message.subTrackAssets != null && message.subTrackAssets.length)
                            for (let i = 0; i < message.subTrackAssets.length; ++i)
                                $root.vesk.bm.draft.model.BMVideoTrackAssetModel.encode(message.subTrackAssets[i], writer.uint32(66).fork(), _depth + 1).ldelim();
                        if (message.compTextAssets != null && message.compTextAssets.length)
                            for (let i = 0; i < message.compTextAssets.length; ++i)
                                $root.vesk.bm.draft.model.BMCompTextAssetModel.encode(message.compTextAssets[i], writer.uint32(74).fork(), _depth + 1).ldelim();
                        if (message.videoEffects != null && message.videoEffects.length)
                            for (let i = 0; i < message.videoEffects.length; ++i)
                                $root.vesk.bm.draft.model.VideoEffectModel.encode(message.videoEffects[i], writer.uint32(82).fork(), _depth + 1).ldelim();
                        if (message.compoundEffectAssets != null && message.compoundEffectAssets.length)
                            for (let i = 0; i < message.compoundEffectAssets.length; ++i)
                                $root.vesk.bm.draft.model.BMCompoundEffectModel.encode(message.compoundEffectAssets[i], writer.uint32(90).fork(), _depth + 1).ldelim();
                        if (message.templateAssets != null && message.templateAssets.length)
                            for (let i = 0; i < message.templateAssets.length; ++i)
                                $root.vesk.bm.draft.model.BMTemplateModel.encode(message.templateAssets[i], writer.uint32(98).fork(), _depth + 1).ldelim();
                        if (message.keptLooks != null && $Object.hasOwnProperty.call(message, "keptLooks"))
                            $root.vesk.bm.draft.model.BMKeptLooks.encode(message.keptLooks, writer.uint32(130).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    BMVideoProjectModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 0)
                                        break;
                                    message.majorVersion = reader.int32();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 0)
                                        break;
                                    message.minorVersion = reader.int32();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 2)
                                        break;
                                    message.aspectRatio = $root.vesk.bm.draft.model.Rational.decode(reader, reader.size(), $undefined, _depth + 1, message.aspectRatio);
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.trackAssets && message.trackAssets.length))
                                        message.trackAssets = [];
                                    message.trackAssets.push($root.vesk.bm.draft.model.BMVideoTrackAssetModel.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 5: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.audioAssets && message.audioAssets.length))
                                        message.audioAssets = [];
                                    message.audioAssets.push($root.vesk.bm.draft.model.BMVideoAudioAssetModel.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 6: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.stickerAssets && message.stickerAssets.length))
                                        message.stickerAssets = [];
                                    message.stickerAssets.push($root.vesk.bm.draft.model.BMVideoAnimatedSubAssetModel.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 7: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.subtitleStickerAssets && message.subtitleStickerAssets.length))
                                        message.subtitleStickerAssets = [];
                                    message.subtitleStickerAssets.push($root.vesk.bm.draft.model.BMSubtitleStickerAssetModel.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 8: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.subTrackAssets && message.subTrackAssets.length))
                                        message.subTrackAssets = [];
                                    message.subTrackAssets.push($root.vesk.bm.draft.model.BMVideoTrackAssetModel.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 9: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.compTextAssets && message.compTextAssets.length))
                                        message.compTextAssets = [];
                                    message.compTextAssets.push($root.vesk.bm.draft.model.BMCompTextAssetModel.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 10: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.videoEffects && message.videoEffects.length))
                                        message.videoEffects = [];
                                    message.videoEffects.push($root.vesk.bm.draft.model.VideoEffectModel.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 11: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.compoundEffectAssets && message.compoundEffectAssets.length))
                                        message.compoundEffectAssets = [];
                                    message.compoundEffectAssets.push($root.vesk.bm.draft.model.BMCompoundEffectModel.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 12: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.templateAssets && message.templateAssets.length))
                                        message.templateAssets = [];
                                    message.templateAssets.push($root.vesk.bm.draft.model.BMTemplateModel.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 16: {
                                    if (wireType !== 2)
                                        break;
                                    message.keptLooks = $root.vesk.bm.draft.model.BMKeptLooks.decode(reader, reader.size(), $undefined, _depth + 1, message.keptLooks);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    BMVideoProjectModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.majorVersion != null && $Object.hasOwnProperty.call(message, "majorVersion"))
                            if (!$protobuf.isInt32(message.majorVersion))
                                return "majorVersion: integer expected";
                        if (message.minorVersion != null && $Object.hasOwnProperty.call(message, "minorVersion"))
                            if (!$protobuf.isInt32(message.minorVersion))
                                return "minorVersion: integer expected";
                        if (message.aspectRatio != null && $Object.hasOwnProperty.call(message, "aspectRatio")) {
                            let error = $root.vesk.bm.draft.model.Rational.verify(message.aspectRatio, _depth + 1);
                            if (error)
                                return "aspectRatio." + error;
                        }
                        if (message.trackAssets != null && $Object.hasOwnProperty.call(message, "trackAssets")) {
                            if (!$Array.isArray(message.trackAssets))
                                return "trackAssets: array expected";
                            for (let i = 0; i < message.trackAssets.length; ++i) {
                                let error = $root.vesk.bm.draft.model.BMVideoTrackAssetModel.verify(message.trackAssets[i], _depth + 1);
                                if (error)
                                    return "trackAssets." + error;
                            }
                        }
                        if (message.audioAssets != null && $Object.hasOwnProperty.call(message, "audioAssets")) {
                            if (!$Array.isArray(message.audioAssets))
                                return "audioAssets: array expected";
                            for (let i = 0; i < message.audioAssets.length; ++i) {
                                let error = $root.vesk.bm.draft.model.BMVideoAudioAssetModel.verify(message.audioAssets[i], _depth + 1);
                                if (error)
                                    return "audioAssets." + error;
                            }
                        }
                        if (message.stickerAssets != null && $Object.hasOwnProperty.call(message, "stickerAssets")) {
                            if (!$Array.isArray(message.stickerAssets))
                                return "stickerAssets: array expected";
                            for (let i = 0; i < message.stickerAssets.length; ++i) {
                                let error = $root.vesk.bm.draft.model.BMVideoAnimatedSubAssetModel.verify(message.stickerAssets[i], _depth + 1);
                                if (error)
                                    return "stickerAssets." + error;
                            }
                        }
                        if (message.subtitleStickerAssets != null && $Object.hasOwnProperty.call(message, "subtitleStickerAssets")) {
                            if (!$Array.isArray(message.subtitleStickerAssets))
                                return "subtitleStickerAssets: array expected";
                            for (let i = 0; i < message.subtitleStickerAssets.length; ++i) {
                                let error = $root.vesk.bm.draft.model.BMSubtitleStickerAssetModel.verify(message.subtitleStickerAssets[i], _depth + 1);
                                if (error)
                                    return "subtitleStickerAssets." + error;
                            }
                        }
                        if (message.subTrackAssets != null && $Object.hasOwnProperty.call(message, "subTrackAssets")) {
                            if (!$Array.isArray(message.subTrackAssets))
                                return "subTrackAssets: array expected";
                            for (let i = 0; i < message.subTrackAssets.length; ++i) {
                                let error = $root.vesk.bm.draft.model.BMVideoTrackAssetModel.verify(message.subTrackAssets[i], _depth + 1);
                                if (error)
                                    return "subTrackAssets." + error;
                            }
                        }
                        if (message.compTextAssets != null && $Object.hasOwnProperty.call(message, "compTextAssets")) {
                            if (!$Array.isArray(message.compTextAssets))
                                return "compTextAssets: array expected";
                            for (let i = 0; i < message.compTextAssets.length; ++i) {
                                let error = $root.vesk.bm.draft.model.BMCompTextAssetModel.verify(message.compTextAssets[i], _depth + 1);
                                if (error)
                                    return "compTextAssets." + error;
                            }
                        }
                        if (message.videoEffects != null && $Object.hasOwnProperty.call(message, "videoEffects")) {
                            if (!$Array.isArray(message.videoEffects))
                                return "videoEffects: array expected";
                            for (let i = 0; i < message.videoEffects.length; ++i) {
                                let error = $root.vesk.bm.draft.model.VideoEffectModel.verify(message.videoEffects[i], _depth + 1);
                                if (error)
                                    return "videoEffects." + error;
                            }
                        }
                        if (message.compoundEffectAssets != null && $Object.hasOwnProperty.call(message, "compoundEffectAssets")) {
                            if (!$Array.isArray(message.compoundEffectAssets))
                                return "compoundEffectAssets: array expected";
                            for (let i = 0; i < message.compoundEffectAssets.length; ++i) {
                                let error = $root.vesk.bm.draft.model.BMCompoundEffectModel.verify(message.compoundEffectAssets[i], _depth + 1);
                                if (error)
                                    return "compoundEffectAssets." + error;
                            }
                        }
                        if (message.templateAssets != null && $Object.hasOwnProperty.call(message, "templateAssets")) {
                            if (!$Array.isArray(message.templateAssets))
                                return "templateAssets: array expected";
                            for (let i = 0; i < message.templateAssets.length; ++i) {
                                let error = $root.vesk.bm.draft.model.BMTemplateModel.verify(message.templateAssets[i], _depth + 1);
                                if (error)
                                    return "templateAssets." + error;
                            }
                        }
                        if (message.keptLooks != null && $Object.hasOwnProperty.call(message, "keptLooks")) {
                            let error = $root.vesk.bm.draft.model.BMKeptLooks.verify(message.keptLooks, _depth + 1);
                            if (error)
                                return "keptLooks." + error;
                        }
                        return null;
                    };

                    return BMVideoProjectModel;
                })();

                model.BMKeptLooks = (function() {

                    const BMKeptLooks = function (properties) {
                        this.captions = [];
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    BMKeptLooks.prototype.film = $undefined;
                    BMKeptLooks.prototype.captions = $util.emptyArray;

                    BMKeptLooks.create = function(properties) {
                        return new BMKeptLooks(properties);
                    };

                    BMKeptLooks.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.film != null && $Object.hasOwnProperty.call(message, "film"))
                            $root.vesk.bm.draft.model.BMVideoTrackAssetModel.encode(message.film, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.captions != null && message.captions.length)
                            for (let i = 0; i < message.captions.length; ++i)
                                $root.vesk.bm.draft.model.BMCompTextAssetModel.encode(message.captions[i], writer.uint32(18).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    BMKeptLooks.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.film = $root.vesk.bm.draft.model.BMVideoTrackAssetModel.decode(reader, reader.size(), $undefined, _depth + 1, message.film);
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.captions && message.captions.length))
                                        message.captions = [];
                                    message.captions.push($root.vesk.bm.draft.model.BMCompTextAssetModel.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    BMKeptLooks.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.film != null && $Object.hasOwnProperty.call(message, "film")) {
                            let error = $root.vesk.bm.draft.model.BMVideoTrackAssetModel.verify(message.film, _depth + 1);
                            if (error)
                                return "film." + error;
                        }
                        if (message.captions != null && $Object.hasOwnProperty.call(message, "captions")) {
                            if (!$Array.isArray(message.captions))
                                return "captions: array expected";
                            for (let i = 0; i < message.captions.length; ++i) {
                                let error = $root.vesk.bm.draft.model.BMCompTextAssetModel.verify(message.captions[i], _depth + 1);
                                if (error)
                                    return "captions." + error;
                            }
                        }
                        return null;
                    };

                    return BMKeptLooks;
                })();

                model.Rational = (function() {

                    const Rational = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    Rational.prototype.num = 0;
                    Rational.prototype.den = 0;

                    Rational.create = function(properties) {
                        return new Rational(properties);
                    };

                    Rational.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.num != null && $Object.hasOwnProperty.call(message, "num"))
                            writer.uint32(8).int32(message.num);
                        if (message.den != null && $Object.hasOwnProperty.call(message, "den"))
                            writer.uint32(16).int32(message.den);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    Rational.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 0)
                                        break;
                                    message.num = reader.int32();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 0)
                                        break;
                                    message.den = reader.int32();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    Rational.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.num != null && $Object.hasOwnProperty.call(message, "num"))
                            if (!$protobuf.isInt32(message.num))
                                return "num: integer expected";
                        if (message.den != null && $Object.hasOwnProperty.call(message, "den"))
                            if (!$protobuf.isInt32(message.den))
                                return "den: integer expected";
                        return null;
                    };

                    return Rational;
                })();

                model.BMHome = (function() {

                    const BMHome = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    BMHome.prototype.filmTime = 0;
                    BMHome.prototype.duration = 0;
                    BMHome.prototype.movedTo = $undefined;

                    BMHome.create = function(properties) {
                        return new BMHome(properties);
                    };

                    BMHome.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.filmTime != null && $Object.hasOwnProperty.call(message, "filmTime"))
                            writer.uint32(9).double(message.filmTime);
                        if (message.duration != null && $Object.hasOwnProperty.call(message, "duration"))
                            writer.uint32(17).double(message.duration);
                        if (message.movedTo != null && $Object.hasOwnProperty.call(message, "movedTo"))
                            $root.vesk.bm.draft.model.TimeRangeModel.encode(message.movedTo, writer.uint32(26).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    BMHome.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 1)
                                        break;
                                    message.filmTime = reader.double();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 1)
                                        break;
                                    message.duration = reader.double();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 2)
                                        break;
                                    message.movedTo = $root.vesk.bm.draft.model.TimeRangeModel.decode(reader, reader.size(), $undefined, _depth + 1, message.movedTo);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    BMHome.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.filmTime != null && $Object.hasOwnProperty.call(message, "filmTime"))
                            if (typeof message.filmTime !== "number")
                                return "filmTime: number expected";
                        if (message.duration != null && $Object.hasOwnProperty.call(message, "duration"))
                            if (typeof message.duration !== "number")
                                return "duration: number expected";
                        if (message.movedTo != null && $Object.hasOwnProperty.call(message, "movedTo")) {
                            let error = $root.vesk.bm.draft.model.TimeRangeModel.verify(message.movedTo, _depth + 1);
                            if (error)
                                return "movedTo." + error;
                        }
                        return null;
                    };

                    return BMHome;
                })();

                model.BMVideoTrackAssetModel = (function() {

                    const BMVideoTrackAssetModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    BMVideoTrackAssetModel.prototype.base = $undefined;
                    BMVideoTrackAssetModel.prototype.path = "";
                    BMVideoTrackAssetModel.prototype.mediaType = 0;
                    BMVideoTrackAssetModel.prototype.trackIndex = 0;
                    BMVideoTrackAssetModel.prototype.name = "";
                    BMVideoTrackAssetModel.prototype.home = $undefined;

                    BMVideoTrackAssetModel.create = function(properties) {
                        return new BMVideoTrackAssetModel(properties);
                    };

                    BMVideoTrackAssetModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.VideoTrackAssetModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.path != null && $Object.hasOwnProperty.call(message, "path"))
                            writer.uint32(18).string(message.path);
                        if (message.mediaType != null && $Object.hasOwnProperty.call(message, "mediaType"))
                            writer.uint32(24).int32(message.mediaType);
                        if (message.trackIndex != null && $Object.hasOwnProperty.call(message, "trackIndex"))
                            writer.uint32(128).int32(message.trackIndex);
                        if (message.name != null && $Object.hasOwnProperty.call(message, "name"))
                            writer.uint32(138).string(message.name);
                        if (message.home != null && $Object.hasOwnProperty.call(message, "home"))
                            $root.vesk.bm.draft.model.BMHome.encode(message.home, writer.uint32(162).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    BMVideoTrackAssetModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message, value;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.VideoTrackAssetModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    message.path = reader.string();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 0)
                                        break;
                                    value = reader.int32();
                                    if ($root.vesk.bm.draft.model.BMAssetMediaType[value] !== $undefined)
                                        message.mediaType = value;
                                    else if (!reader.discardUnknown) {
                                        $util.makeProp(message, "$unknowns", false);
                                        (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                                    }
                                    continue;
                                }
                            case 16: {
                                    if (wireType !== 0)
                                        break;
                                    message.trackIndex = reader.int32();
                                    continue;
                                }
                            case 17: {
                                    if (wireType !== 2)
                                        break;
                                    message.name = reader.string();
                                    continue;
                                }
                            case 20: {
                                    if (wireType !== 2)
                                        break;
                                    message.home = $root.vesk.bm.draft.model.BMHome.decode(reader, reader.size(), $undefined, _depth + 1, message.home);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    BMVideoTrackAssetModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.VideoTrackAssetModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        if (message.path != null && $Object.hasOwnProperty.call(message, "path"))
                            if (!$util.isString(message.path))
                                return "path: string expected";
                        if (message.mediaType != null && $Object.hasOwnProperty.call(message, "mediaType"))
                            switch (message.mediaType) {
                            default:
                                return "mediaType: enum value expected";
                            case 0:
                            case 1:
                            case 2:
                                break;
                            }
                        if (message.trackIndex != null && $Object.hasOwnProperty.call(message, "trackIndex"))
                            if (!$protobuf.isInt32(message.trackIndex))
                                return "trackIndex: integer expected";
                        if (message.name != null && $Object.hasOwnProperty.call(message, "name"))
                            if (!$util.isString(message.name))
                                return "name: string expected";
                        if (message.home != null && $Object.hasOwnProperty.call(message, "home")) {
                            let error = $root.vesk.bm.draft.model.BMHome.verify(message.home, _depth + 1);
                            if (error)
                                return "home." + error;
                        }
                        return null;
                    };

                    return BMVideoTrackAssetModel;
                })();

                model.BMVideoAudioAssetModel = (function() {

                    const BMVideoAudioAssetModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    BMVideoAudioAssetModel.prototype.base = $undefined;
                    BMVideoAudioAssetModel.prototype.path = "";
                    BMVideoAudioAssetModel.prototype.trackIndex = 0;
                    BMVideoAudioAssetModel.prototype.name = "";
                    BMVideoAudioAssetModel.prototype.sourceType = 0;
                    BMVideoAudioAssetModel.prototype.home = $undefined;

                    BMVideoAudioAssetModel.create = function(properties) {
                        return new BMVideoAudioAssetModel(properties);
                    };

                    BMVideoAudioAssetModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.VideoAudioAssetModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.path != null && $Object.hasOwnProperty.call(message, "path"))
                            writer.uint32(18).string(message.path);
                        if (message.trackIndex != null && $Object.hasOwnProperty.call(message, "trackIndex"))
                            writer.uint32(128).int32(message.trackIndex);
                        if (message.name != null && $Object.hasOwnProperty.call(message, "name"))
                            writer.uint32(138).string(message.name);
                        if (message.sourceType != null && $Object.hasOwnProperty.call(message, "sourceType"))
                            writer.uint32(144).int32(message.sourceType);
                        if (message.home != null && $Object.hasOwnProperty.call(message, "home"))
                            $root.vesk.bm.draft.model.BMHome.encode(message.home, writer.uint32(162).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    BMVideoAudioAssetModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message, value;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.VideoAudioAssetModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    message.path = reader.string();
                                    continue;
                                }
                            case 16: {
                                    if (wireType !== 0)
                                        break;
                                    message.trackIndex = reader.int32();
                                    continue;
                                }
                            case 17: {
                                    if (wireType !== 2)
                                        break;
                                    message.name = reader.string();
                                    continue;
                                }
                            case 18: {
                                    if (wireType !== 0)
                                        break;
                                    value = reader.int32();
                                    if ($root.vesk.bm.draft.model.SourceType[value] !== $undefined)
                                        message.sourceType = value;
                                    else if (!reader.discardUnknown) {
                                        $util.makeProp(message, "$unknowns", false);
                                        (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                                    }
                                    continue;
                                }
                            case 20: {
                                    if (wireType !== 2)
                                        break;
                                    message.home = $root.vesk.bm.draft.model.BMHome.decode(reader, reader.size(), $undefined, _depth + 1, message.home);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    BMVideoAudioAssetModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.VideoAudioAssetModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        if (message.path != null && $Object.hasOwnProperty.call(message, "path"))
                            if (!$util.isString(message.path))
                                return "path: string expected";
                        if (message.trackIndex != null && $Object.hasOwnProperty.call(message, "trackIndex"))
                            if (!$protobuf.isInt32(message.trackIndex))
                                return "trackIndex: integer expected";
                        if (message.name != null && $Object.hasOwnProperty.call(message, "name"))
                            if (!$util.isString(message.name))
                                return "name: string expected";
                        if (message.sourceType != null && $Object.hasOwnProperty.call(message, "sourceType"))
                            switch (message.sourceType) {
                            default:
                                return "sourceType: enum value expected";
                            case 0:
                            case 1:
                            case 2:
                            case 3:
                            case 4:
                            case 5:
                                break;
                            }
                        if (message.home != null && $Object.hasOwnProperty.call(message, "home")) {
                            let error = $root.vesk.bm.draft.model.BMHome.verify(message.home, _depth + 1);
                            if (error)
                                return "home." + error;
                        }
                        return null;
                    };

                    return BMVideoAudioAssetModel;
                })();

                model.BMVideoAnimatedSubAssetModel = (function() {

                    const BMVideoAnimatedSubAssetModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    BMVideoAnimatedSubAssetModel.prototype.base = $undefined;
                    BMVideoAnimatedSubAssetModel.prototype.path = "";
                    BMVideoAnimatedSubAssetModel.prototype.trackIndex = 0;
                    BMVideoAnimatedSubAssetModel.prototype.name = "";
                    BMVideoAnimatedSubAssetModel.prototype.home = $undefined;

                    BMVideoAnimatedSubAssetModel.create = function(properties) {
                        return new BMVideoAnimatedSubAssetModel(properties);
                    };

                    BMVideoAnimatedSubAssetModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.VideoAnimatedSubAssetModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.path != null && $Object.hasOwnProperty.call(message, "path"))
                            writer.uint32(18).string(message.path);
                        if (message.trackIndex != null && $Object.hasOwnProperty.call(message, "trackIndex"))
                            writer.uint32(128).int32(message.trackIndex);
                        if (message.name != null && $Object.hasOwnProperty.call(message, "name"))
                            writer.uint32(138).string(message.name);
                        if (message.home != null && $Object.hasOwnProperty.call(message, "home"))
                            $root.vesk.bm.draft.model.BMHome.encode(message.home, writer.uint32(162).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    BMVideoAnimatedSubAssetModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.VideoAnimatedSubAssetModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    message.path = reader.string();
                                    continue;
                                }
                            case 16: {
                                    if (wireType !== 0)
                                        break;
                                    message.trackIndex = reader.int32();
                                    continue;
                                }
                            case 17: {
                                    if (wireType !== 2)
                                        break;
                                    message.name = reader.string();
                                    continue;
                                }
                            case 20: {
                                    if (wireType !== 2)
                                        break;
                                    message.home = $root.vesk.bm.draft.model.BMHome.decode(reader, reader.size(), $undefined, _depth + 1, message.home);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    BMVideoAnimatedSubAssetModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.VideoAnimatedSubAssetModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        if (message.path != null && $Object.hasOwnProperty.call(message, "path"))
                            if (!$util.isString(message.path))
                                return "path: string expected";
                        if (message.trackIndex != null && $Object.hasOwnProperty.call(message, "trackIndex"))
                            if (!$protobuf.isInt32(message.trackIndex))
                                return "trackIndex: integer expected";
                        if (message.name != null && $Object.hasOwnProperty.call(message, "name"))
                            if (!$util.isString(message.name))
                                return "name: string expected";
                        if (message.home != null && $Object.hasOwnProperty.call(message, "home")) {
                            let error = $root.vesk.bm.draft.model.BMHome.verify(message.home, _depth + 1);
                            if (error)
                                return "home." + error;
                        }
                        return null;
                    };

                    return BMVideoAnimatedSubAssetModel;
                })();

                model.BMSubtitleStickerAssetModel = (function() {

                    const BMSubtitleStickerAssetModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    BMSubtitleStickerAssetModel.prototype.base = $undefined;

                    BMSubtitleStickerAssetModel.create = function(properties) {
                        return new BMSubtitleStickerAssetModel(properties);
                    };

                    BMSubtitleStickerAssetModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.SubtitleStickerAssetModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    BMSubtitleStickerAssetModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.SubtitleStickerAssetModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    BMSubtitleStickerAssetModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.SubtitleStickerAssetModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        return null;
                    };

                    return BMSubtitleStickerAssetModel;
                })();

                model.BMCompTextAssetModel = (function() {

                    const BMCompTextAssetModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    BMCompTextAssetModel.prototype.base = $undefined;
                    BMCompTextAssetModel.prototype.trackIndex = 0;
                    BMCompTextAssetModel.prototype.sourceType = 0;
                    BMCompTextAssetModel.prototype.fontStyleId = "";
                    BMCompTextAssetModel.prototype.home = $undefined;

                    BMCompTextAssetModel.create = function(properties) {
                        return new BMCompTextAssetModel(properties);
                    };

                    BMCompTextAssetModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.CompTextAssetModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.trackIndex != null && $Object.hasOwnProperty.call(message, "trackIndex"))
                            writer.uint32(128).int32(message.trackIndex);
                        if (message.sourceType != null && $Object.hasOwnProperty.call(message, "sourceType"))
                            writer.uint32(144).int32(message.sourceType);
                        if (message.fontStyleId != null && $Object.hasOwnProperty.call(message, "fontStyleId"))
                            writer.uint32(154).string(message.fontStyleId);
                        if (message.home != null && $Object.hasOwnProperty.call(message, "home"))
                            $root.vesk.bm.draft.model.BMHome.encode(message.home, writer.uint32(162).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    BMCompTextAssetModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message, value;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.CompTextAssetModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            case 16: {
                                    if (wireType !== 0)
                                        break;
                                    message.trackIndex = reader.int32();
                                    continue;
                                }
                            case 18: {
                                    if (wireType !== 0)
                                        break;
                                    value = reader.int32();
                                    if ($root.vesk.bm.draft.model.SourceType[value] !== $undefined)
                                        message.sourceType = value;
                                    else if (!reader.discardUnknown) {
                                        $util.makeProp(message, "$unknowns", false);
                                        (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                                    }
                                    continue;
                                }
                            case 19: {
                                    if (wireType !== 2)
                                        break;
                                    message.fontStyleId = reader.string();
                                    continue;
                                }
                            case 20: {
                                    if (wireType !== 2)
                                        break;
                                    message.home = $root.vesk.bm.draft.model.BMHome.decode(reader, reader.size(), $undefined, _depth + 1, message.home);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    BMCompTextAssetModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.CompTextAssetModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        if (message.trackIndex != null && $Object.hasOwnProperty.call(message, "trackIndex"))
                            if (!$protobuf.isInt32(message.trackIndex))
                                return "trackIndex: integer expected";
                        if (message.sourceType != null && $Object.hasOwnProperty.call(message, "sourceType"))
                            switch (message.sourceType) {
                            default:
                                return "sourceType: enum value expected";
                            case 0:
                            case 1:
                            case 2:
                            case 3:
                            case 4:
                            case 5:
                                break;
                            }
                        if (message.fontStyleId != null && $Object.hasOwnProperty.call(message, "fontStyleId"))
                            if (!$util.isString(message.fontStyleId))
                                return "fontStyleId: string expected";
                        if (message.home != null && $Object.hasOwnProperty.call(message, "home")) {
                            let error = $root.vesk.bm.draft.model.BMHome.verify(message.home, _depth + 1);
                            if (error)
                                return "home." + error;
                        }
                        return null;
                    };

                    return BMCompTextAssetModel;
                })();

                model.BMCompoundEffectModel = (function() {

                    const BMCompoundEffectModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    BMCompoundEffectModel.prototype.base = $undefined;

                    BMCompoundEffectModel.create = function(properties) {
                        return new BMCompoundEffectModel(properties);
                    };

                    BMCompoundEffectModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.CompoundEffectModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    BMCompoundEffectModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.CompoundEffectModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    BMCompoundEffectModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.CompoundEffectModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        return null;
                    };

                    return BMCompoundEffectModel;
                })();

                model.BMTextInfoModel = (function() {

                    const BMTextInfoModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    BMTextInfoModel.prototype.base = $undefined;

                    BMTextInfoModel.create = function(properties) {
                        return new BMTextInfoModel(properties);
                    };

                    BMTextInfoModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.TextInfoModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    BMTextInfoModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.TextInfoModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    BMTextInfoModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.TextInfoModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        return null;
                    };

                    return BMTextInfoModel;
                })();

                model.BMCompTextLayerInfoModel = (function() {

                    const BMCompTextLayerInfoModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    BMCompTextLayerInfoModel.prototype.base = $undefined;

                    BMCompTextLayerInfoModel.create = function(properties) {
                        return new BMCompTextLayerInfoModel(properties);
                    };

                    BMCompTextLayerInfoModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.CompTextLayerInfoModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    BMCompTextLayerInfoModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.CompTextLayerInfoModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    BMCompTextLayerInfoModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.CompTextLayerInfoModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        return null;
                    };

                    return BMCompTextLayerInfoModel;
                })();

                model.BMCompTextInfoModel = (function() {

                    const BMCompTextInfoModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    BMCompTextInfoModel.prototype.base = $undefined;

                    BMCompTextInfoModel.create = function(properties) {
                        return new BMCompTextInfoModel(properties);
                    };

                    BMCompTextInfoModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.CompTextInfoModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    BMCompTextInfoModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.CompTextInfoModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    BMCompTextInfoModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.CompTextInfoModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        return null;
                    };

                    return BMCompTextInfoModel;
                })();

                model.BMTemplateModel = (function() {

                    const BMTemplateModel = function (properties) {
                        this.assets = [];
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    BMTemplateModel.prototype.placeholderTrackAssetId = $util.Long ? $util.Long.fromBits(0,0,false) : 0;
                    BMTemplateModel.prototype.assets = $util.emptyArray;

                    BMTemplateModel.create = function(properties) {
                        return new BMTemplateModel(properties);
                    };

                    BMTemplateModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.placeholderTrackAssetId != null && $Object.hasOwnProperty.call(message, "placeholderTrackAssetId"))
                            writer.uint32(8).int64(message.placeholderTrackAssetId);
                        if (message.assets != null && message.assets.length)
                            for (let i = 0; i < message.assets.length; ++i)
                                $root.vesk.bm.draft.model.BMVideoAnimatedSubAssetModel.encode(message.assets[i], writer.uint32(18).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    BMTemplateModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 0)
                                        break;
                                    message.placeholderTrackAssetId = reader.int64();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.assets && message.assets.length))
                                        message.assets = [];
                                    message.assets.push($root.vesk.bm.draft.model.BMVideoAnimatedSubAssetModel.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    BMTemplateModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.placeholderTrackAssetId != null && $Object.hasOwnProperty.call(message, "placeholderTrackAssetId"))
                            if (!$protobuf.isInt64(message.placeholderTrackAssetId))
                                return "placeholderTrackAssetId: integer expected";
                        if (message.assets != null && $Object.hasOwnProperty.call(message, "assets")) {
                            if (!$Array.isArray(message.assets))
                                return "assets: array expected";
                            for (let i = 0; i < message.assets.length; ++i) {
                                let error = $root.vesk.bm.draft.model.BMVideoAnimatedSubAssetModel.verify(message.assets[i], _depth + 1);
                                if (error)
                                    return "assets." + error;
                            }
                        }
                        return null;
                    };

                    return BMTemplateModel;
                })();

                model.TimeRangeModel = (function() {

                    const TimeRangeModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    TimeRangeModel.prototype.startTime = 0;
                    TimeRangeModel.prototype.endTime = 0;

                    TimeRangeModel.create = function(properties) {
                        return new TimeRangeModel(properties);
                    };

                    TimeRangeModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.startTime != null && $Object.hasOwnProperty.call(message, "startTime"))
                            writer.uint32(9).double(message.startTime);
                        if (message.endTime != null && $Object.hasOwnProperty.call(message, "endTime"))
                            writer.uint32(17).double(message.endTime);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    TimeRangeModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 1)
                                        break;
                                    message.startTime = reader.double();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 1)
                                        break;
                                    message.endTime = reader.double();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    TimeRangeModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.startTime != null && $Object.hasOwnProperty.call(message, "startTime"))
                            if (typeof message.startTime !== "number")
                                return "startTime: number expected";
                        if (message.endTime != null && $Object.hasOwnProperty.call(message, "endTime"))
                            if (typeof message.endTime !== "number")
                                return "endTime: number expected";
                        return null;
                    };

                    return TimeRangeModel;
                })();

                model.VideoAssetModel = (function() {

                    const VideoAssetModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    VideoAssetModel.prototype.id = $util.Long ? $util.Long.fromBits(0,0,false) : 0;
                    VideoAssetModel.prototype.path = "";
                    VideoAssetModel.prototype.duration = 0;
                    VideoAssetModel.prototype.clipRange = $undefined;
                    VideoAssetModel.prototype.displayRange = $undefined;

                    VideoAssetModel.create = function(properties) {
                        return new VideoAssetModel(properties);
                    };

                    VideoAssetModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.id != null && $Object.hasOwnProperty.call(message, "id"))
                            writer.uint32(8).int64(message.id);
                        if (message.path != null && $Object.hasOwnProperty.call(message, "path"))
                            writer.uint32(18).string(message.path);
                        if (message.duration != null && $Object.hasOwnProperty.call(message, "duration"))
                            writer.uint32(25).double(message.duration);
                        if (message.clipRange != null && $Object.hasOwnProperty.call(message, "clipRange"))
                            $root.vesk.bm.draft.model.TimeRangeModel.encode(message.clipRange, writer.uint32(34).fork(), _depth + 1).ldelim();
                        if (message.displayRange != null && $Object.hasOwnProperty.call(message, "displayRange"))
                            $root.vesk.bm.draft.model.TimeRangeModel.encode(message.displayRange, writer.uint32(42).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    VideoAssetModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 0)
                                        break;
                                    message.id = reader.int64();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    message.path = reader.string();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 1)
                                        break;
                                    message.duration = reader.double();
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 2)
                                        break;
                                    message.clipRange = $root.vesk.bm.draft.model.TimeRangeModel.decode(reader, reader.size(), $undefined, _depth + 1, message.clipRange);
                                    continue;
                                }
                            case 5: {
                                    if (wireType !== 2)
                                        break;
                                    message.displayRange = $root.vesk.bm.draft.model.TimeRangeModel.decode(reader, reader.size(), $undefined, _depth + 1, message.displayRange);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    VideoAssetModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.id != null && $Object.hasOwnProperty.call(message, "id"))
                            if (!$protobuf.isInt64(message.id))
                                return "id: integer expected";
                        if (message.path != null && $Object.hasOwnProperty.call(message, "path"))
                            if (!$util.isString(message.path))
                                return "path: string expected";
                        if (message.duration != null && $Object.hasOwnProperty.call(message, "duration"))
                            if (typeof message.duration !== "number")
                                return "duration: number expected";
                        if (message.clipRange != null && $Object.hasOwnProperty.call(message, "clipRange")) {
                            let error = $root.vesk.bm.draft.model.TimeRangeModel.verify(message.clipRange, _depth + 1);
                            if (error)
                                return "clipRange." + error;
                        }
                        if (message.displayRange != null && $Object.hasOwnProperty.call(message, "displayRange")) {
                            let error = $root.vesk.bm.draft.model.TimeRangeModel.verify(message.displayRange, _depth + 1);
                            if (error)
                                return "displayRange." + error;
                        }
                        return null;
                    };

                    return VideoAssetModel;
                })();

                model.VideoTrackAssetModel = (function() {

                    const VideoTrackAssetModel = function (properties) {
                        this.propertyKeyFrames = [];
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    VideoTrackAssetModel.prototype.base = $undefined;
                    VideoTrackAssetModel.prototype.outputWidth = 0;
                    VideoTrackAssetModel.prototype.outputHeight = 0;
                    VideoTrackAssetModel.prototype.volume = 0;
                    VideoTrackAssetModel.prototype.isMute = false;
                    VideoTrackAssetModel.prototype.speed = 0;
                    VideoTrackAssetModel.prototype.speedMode = 0;
                    VideoTrackAssetModel.prototype.curveSpeed = $undefined;
                    VideoTrackAssetModel.prototype.propertyKeyFrames = $util.emptyArray;
                    VideoTrackAssetModel.prototype.paddingAreaOptions = $undefined;
                    VideoTrackAssetModel.prototype.positioningMethod = 0;
                    VideoTrackAssetModel.prototype.transitionParam = $undefined;
                    VideoTrackAssetModel.prototype.compoundEffect = $undefined;
                    VideoTrackAssetModel.prototype.inEffect = $undefined;
                    VideoTrackAssetModel.prototype.outEffect = $undefined;
                    VideoTrackAssetModel.prototype.composeEffect = $undefined;
                    VideoTrackAssetModel.prototype.bindTrackId = $util.Long ? $util.Long.fromBits(0,0,false) : 0;

                    VideoTrackAssetModel.create = function(properties) {
                        return new VideoTrackAssetModel(properties);
                    };

                    VideoTrackAssetModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.VideoAssetModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.outputWidth != null && $Object.hasOwnProperty.call(message, "outputWidth"))
                            writer.uint32(16).int32(message.outputWidth);
                        if (message.outputHeight != null && $Object.hasOwnProperty.call(message, "outputHeight"))
                            writer.uint32(24).int32(message.outputHeight);
                        if (message.volume != null && $Object.hasOwnProperty.call(message, "volume"))
                            writer.uint32(33).double(message.volume);
                        if (message.isMute != null && $Object.hasOwnProperty.call(message, "isMute"))
                            writer.uint32(40).bool(message.isMute);
                        if (message.speed != null && $Object.hasOwnProperty.call(message, "speed"))
                            writer.uint32(49).double(message.speed);
                        if (message.speedMode != null && $Object.hasOwnProperty.call(message, "speedMode"))
                            writer.uint32(56).int32(message.speedMode);
                        if (message.curveSpeed != null && $Object.hasOwnProperty.call(message, "curveSpeed"))
                            $root.vesk.bm.draft.model.CurveSpeed.encode(message.curveSpeed, writer.uint32(66).fork(), _depth + 1).ldelim();
                        if (message.propertyKeyFrames != null && message.propertyKeyFrames.length)
                            for (let i = 0; i < message.propertyKeyFrames.length; ++i)
                                $root.vesk.bm.draft.model.PropertyKeyFrame.encode(message.propertyKeyFrames[i], writer.uint32(74).fork(), _depth + 1).ldelim();
                        if (message.paddingAreaOptions != null && $Object.hasOwnProperty.call(message, "paddingAreaOptions"))
                            $root.vesk.bm.draft.model.PaddingAreaOptions.encode(message.paddingAreaOptions, writer.uint32(82).fork(), _depth + 1).ldelim();
                        if (message.positioningMethod != null && $Object.hasOwnProperty.call(message, "positioningMethod"))
                            writer.uint32(88).int32(message.positioningMethod);
                        if (message.transitionParam != null && $Object.hasOwnProperty.call(message, "transitionParam"))
                            $root.vesk.bm.draft.model.TransitionParam.encode(message.transitionParam, writer.uint32(98).fork(), _depth + 1).ldelim();
                        if (message.compoundEffect != null && $Object.hasOwnProperty.call(message, "compoundEffect"))
                            $root.vesk.bm.draft.model.CompoundEffectModel.encode(message.compoundEffect, writer.uint32(106).fork(), _depth + 1).ldelim();
                        if (message.inEffect != null && $Object.hasOwnProperty.call(message, "inEffect"))
                            $root.vesk.bm.draft.model.VideoEffectModel.encode(message.inEffect, writer.uint32(114).fork(), _depth + 1).ldelim();
                        if (message.outEffect != null && $Object.hasOwnProperty.call(message, "outEffect"))
                            $root.vesk.bm.draft.model.VideoEffectModel.encode(message.outEffect, writer.uint32(122).fork(), _depth + 1).ldelim();
                        if (message.composeEffect != null && $Object.hasOwnProperty.call(message, "composeEffect"))
                            $root.vesk.bm.draft.model.VideoEffectModel.encode(message.composeEffect, writer.uint32(130).fork(), _depth + 1).ldelim();
                        if (message.bindTrackId != null && $Object.hasOwnProperty.call(message, "bindTrackId"))
                            writer.uint32(136).int64(message.bindTrackId);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    VideoTrackAssetModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.VideoAssetModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 0)
                                        break;
                                    message.outputWidth = reader.int32();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 0)
                                        break;
                                    message.outputHeight = reader.int32();
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 1)
                                        break;
                                    message.volume = reader.double();
                                    continue;
                                }
                            case 5: {
                                    if (wireType !== 0)
                                        break;
                                    message.isMute = reader.bool();
                                    continue;
                                }
                            case 6: {
                                    if (wireType !== 1)
                                        break;
                                    message.speed = reader.double();
                                    continue;
                                }
                            case 7: {
                                    if (wireType !== 0)
                                        break;
                                    message.speedMode = reader.int32();
                                    continue;
                                }
                            case 8: {
                                    if (wireType !== 2)
                                        break;
                                    message.curveSpeed = $root.vesk.bm.draft.model.CurveSpeed.decode(reader, reader.size(), $undefined, _depth + 1, message.curveSpeed);
                                    continue;
                                }
                            case 9: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.propertyKeyFrames && message.propertyKeyFrames.length))
                                        message.propertyKeyFrames = [];
                                    message.propertyKeyFrames.push($root.vesk.bm.draft.model.PropertyKeyFrame.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 10: {
                                    if (wireType !== 2)
                                        break;
                                    message.paddingAreaOptions = $root.vesk.bm.draft.model.PaddingAreaOptions.decode(reader, reader.size(), $undefined, _depth + 1, message.paddingAreaOptions);
                                    continue;
                                }
                            case 11: {
                                    if (wireType !== 0)
                                        break;
                                    message.positioningMethod = reader.int32();
                                    continue;
                                }
                            case 12: {
                                    if (wireType !== 2)
                                        break;
                                    message.transitionParam = $root.vesk.bm.draft.model.TransitionParam.decode(reader, reader.size(), $undefined, _depth + 1, message.transitionParam);
                                    continue;
                                }
                            case 13: {
                                    if (wireType !== 2)
                                        break;
                                    message.compoundEffect = $root.vesk.bm.draft.model.CompoundEffectModel.decode(reader, reader.size(), $undefined, _depth + 1, message.compoundEffect);
                                    continue;
                                }
                            case 14: {
                                    if (wireType !== 2)
                                        break;
                                    message.inEffect = $root.vesk.bm.draft.model.VideoEffectModel.decode(reader, reader.size(), $undefined, _depth + 1, message.inEffect);
                                    continue;
                                }
                            case 15: {
                                    if (wireType !== 2)
                                        break;
                                    message.outEffect = $root.vesk.bm.draft.model.VideoEffectModel.decode(reader, reader.size(), $undefined, _depth + 1, message.outEffect);
                                    continue;
                                }
                            case 16: {
                                    if (wireType !== 2)
                                        break;
                                    message.composeEffect = $root.vesk.bm.draft.model.VideoEffectModel.decode(reader, reader.size(), $undefined, _depth + 1, message.composeEffect);
                                    continue;
                                }
                            case 17: {
                                    if (wireType !== 0)
                                        break;
                                    message.bindTrackId = reader.int64();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    VideoTrackAssetModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.VideoAssetModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        if (message.outputWidth != null && $Object.hasOwnProperty.call(message, "outputWidth"))
                            if (!$protobuf.isInt32(message.outputWidth))
                                return "outputWidth: integer expected";
                        if (message.outputHeight != null && $Object.hasOwnProperty.call(message, "outputHeight"))
                            if (!$protobuf.isInt32(message.outputHeight))
                                return "outputHeight: integer expected";
                        if (message.volume != null && $Object.hasOwnProperty.call(message, "volume"))
                            if (typeof message.volume !== "number")
                                return "volume: number expected";
                        if (message.isMute != null && $Object.hasOwnProperty.call(message, "isMute"))
                            if (typeof message.isMute !== "boolean")
                                return "isMute: boolean expected";
                        if (message.speed != null && $Object.hasOwnProperty.call(message, "speed"))
                            if (typeof message.speed !== "number")
                                return "speed: number expected";
                        if (message.speedMode != null && $Object.hasOwnProperty.call(message, "speedMode"))
                            if (!$protobuf.isInt32(message.speedMode))
                                return "speedMode: integer expected";
                        if (message.curveSpeed != null && $Object.hasOwnProperty.call(message, "curveSpeed")) {
                            let error = $root.vesk.bm.draft.model.CurveSpeed.verify(message.curveSpeed, _depth + 1);
                            if (error)
                                return "curveSpeed." + error;
                        }
                        if (message.propertyKeyFrames != null && $Object.hasOwnProperty.call(message, "propertyKeyFrames")) {
                            if (!$Array.isArray(message.propertyKeyFrames))
                                return "propertyKeyFrames: array expected";
                            for (let i = 0; i < message.propertyKeyFrames.length; ++i) {
                                let error = $root.vesk.bm.draft.model.PropertyKeyFrame.verify(message.propertyKeyFrames[i], _depth + 1);
                                if (error)
                                    return "propertyKeyFrames." + error;
                            }
                        }
                        if (message.paddingAreaOptions != null && $Object.hasOwnProperty.call(message, "paddingAreaOptions")) {
                            let error = $root.vesk.bm.draft.model.PaddingAreaOptions.verify(message.paddingAreaOptions, _depth + 1);
                            if (error)
                                return "paddingAreaOptions." + error;
                        }
                        if (message.positioningMethod != null && $Object.hasOwnProperty.call(message, "positioningMethod"))
                            if (!$protobuf.isInt32(message.positioningMethod))
                                return "positioningMethod: integer expected";
                        if (message.transitionParam != null && $Object.hasOwnProperty.call(message, "transitionParam")) {
                            let error = $root.vesk.bm.draft.model.TransitionParam.verify(message.transitionParam, _depth + 1);
                            if (error)
                                return "transitionParam." + error;
                        }
                        if (message.compoundEffect != null && $Object.hasOwnProperty.call(message, "compoundEffect")) {
                            let error = $root.vesk.bm.draft.model.CompoundEffectModel.verify(message.compoundEffect, _depth + 1);
                            if (error)
                                return "compoundEffect." + error;
                        }
                        if (message.inEffect != null && $Object.hasOwnProperty.call(message, "inEffect")) {
                            let error = $root.vesk.bm.draft.model.VideoEffectModel.verify(message.inEffect, _depth + 1);
                            if (error)
                                return "inEffect." + error;
                        }
                        if (message.outEffect != null && $Object.hasOwnProperty.call(message, "outEffect")) {
                            let error = $root.vesk.bm.draft.model.VideoEffectModel.verify(message.outEffect, _depth + 1);
                            if (error)
                                return "outEffect." + error;
                        }
                        if (message.composeEffect != null && $Object.hasOwnProperty.call(message, "composeEffect")) {
                            let error = $root.vesk.bm.draft.model.VideoEffectModel.verify(message.composeEffect, _depth + 1);
                            if (error)
                                return "composeEffect." + error;
                        }
                        if (message.bindTrackId != null && $Object.hasOwnProperty.call(message, "bindTrackId"))
                            if (!$protobuf.isInt64(message.bindTrackId))
                                return "bindTrackId: integer expected";
                        return null;
                    };

                    return VideoTrackAssetModel;
                })();

                model.VideoAudioAssetModel = (function() {

                    const VideoAudioAssetModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    VideoAudioAssetModel.prototype.base = $undefined;
                    VideoAudioAssetModel.prototype.speed = 0;
                    VideoAudioAssetModel.prototype.volume = 0;
                    VideoAudioAssetModel.prototype.fadeInDuration = 0;
                    VideoAudioAssetModel.prototype.fadeOutDuration = 0;
                    VideoAudioAssetModel.prototype.bindTrackId = $util.Long ? $util.Long.fromBits(0,0,false) : 0;

                    VideoAudioAssetModel.create = function(properties) {
                        return new VideoAudioAssetModel(properties);
                    };

                    VideoAudioAssetModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.VideoAssetModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.speed != null && $Object.hasOwnProperty.call(message, "speed"))
                            writer.uint32(17).double(message.speed);
                        if (message.volume != null && $Object.hasOwnProperty.call(message, "volume"))
                            writer.uint32(25).double(message.volume);
                        if (message.fadeInDuration != null && $Object.hasOwnProperty.call(message, "fadeInDuration"))
                            writer.uint32(33).double(message.fadeInDuration);
                        if (message.fadeOutDuration != null && $Object.hasOwnProperty.call(message, "fadeOutDuration"))
                            writer.uint32(41).double(message.fadeOutDuration);
                        if (message.bindTrackId != null && $Object.hasOwnProperty.call(message, "bindTrackId"))
                            writer.uint32(48).int64(message.bindTrackId);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    VideoAudioAssetModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.VideoAssetModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 1)
                                        break;
                                    message.speed = reader.double();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 1)
                                        break;
                                    message.volume = reader.double();
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 1)
                                        break;
                                    message.fadeInDuration = reader.double();
                                    continue;
                                }
                            case 5: {
                                    if (wireType !== 1)
                                        break;
                                    message.fadeOutDuration = reader.double();
                                    continue;
                                }
                            case 6: {
                                    if (wireType !== 0)
                                        break;
                                    message.bindTrackId = reader.int64();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    VideoAudioAssetModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.VideoAssetModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        if (message.speed != null && $Object.hasOwnProperty.call(message, "speed"))
                            if (typeof message.speed !== "number")
                                return "speed: number expected";
                        if (message.volume != null && $Object.hasOwnProperty.call(message, "volume"))
                            if (typeof message.volume !== "number")
                                return "volume: number expected";
                        if (message.fadeInDuration != null && $Object.hasOwnProperty.call(message, "fadeInDuration"))
                            if (typeof message.fadeInDuration !== "number")
                                return "fadeInDuration: number expected";
                        if (message.fadeOutDuration != null && $Object.hasOwnProperty.call(message, "fadeOutDuration"))
                            if (typeof message.fadeOutDuration !== "number")
                                return "fadeOutDuration: number expected";
                        if (message.bindTrackId != null && $Object.hasOwnProperty.call(message, "bindTrackId"))
                            if (!$protobuf.isInt64(message.bindTrackId))
                                return "bindTrackId: integer expected";
                        return null;
                    };

                    return VideoAudioAssetModel;
                })();

                model.VideoAnimatedSubAssetModel = (function() {

                    const VideoAnimatedSubAssetModel = function (properties) {
                        this.propertyKeyFrames = [];
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    VideoAnimatedSubAssetModel.prototype.base = $undefined;
                    VideoAnimatedSubAssetModel.prototype.propertyKeyFrames = $util.emptyArray;
                    VideoAnimatedSubAssetModel.prototype.externalAssetId = "";
                    VideoAnimatedSubAssetModel.prototype.outputWidth = 0;
                    VideoAnimatedSubAssetModel.prototype.outputHeight = 0;
                    VideoAnimatedSubAssetModel.prototype.cropOptions = $undefined;
                    VideoAnimatedSubAssetModel.prototype.bindTrackId = $util.Long ? $util.Long.fromBits(0,0,false) : 0;
                    VideoAnimatedSubAssetModel.prototype.duration = 0;
                    VideoAnimatedSubAssetModel.prototype.fileType = 0;

                    VideoAnimatedSubAssetModel.create = function(properties) {
                        return new VideoAnimatedSubAssetModel(properties);
                    };

                    VideoAnimatedSubAssetModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.VideoAssetModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.propertyKeyFrames != null && message.propertyKeyFrames.length)
                            for (let i = 0; i < message.propertyKeyFrames.length; ++i)
                                $root.vesk.bm.draft.model.PropertyKeyFrame.encode(message.propertyKeyFrames[i], writer.uint32(18).fork(), _depth + 1).ldelim();
                        if (message.externalAssetId != null && $Object.hasOwnProperty.call(message, "externalAssetId"))
                            writer.uint32(26).string(message.externalAssetId);
                        if (message.outputWidth != null && $Object.hasOwnProperty.call(message, "outputWidth"))
                            writer.uint32(32).int32(message.outputWidth);
                        if (message.outputHeight != null && $Object.hasOwnProperty.call(message, "outputHeight"))
                            writer.uint32(40).int32(message.outputHeight);
                        if (message.cropOptions != null && $Object.hasOwnProperty.call(message, "cropOptions"))
                            $root.vesk.bm.draft.model.CropOptions.encode(message.cropOptions, writer.uint32(50).fork(), _depth + 1).ldelim();
                        if (message.bindTrackId != null && $Object.hasOwnProperty.call(message, "bindTrackId"))
                            writer.uint32(56).int64(message.bindTrackId);
                        if (message.duration != null && $Object.hasOwnProperty.call(message, "duration"))
                            writer.uint32(65).double(message.duration);
                        if (message.fileType != null && $Object.hasOwnProperty.call(message, "fileType"))
                            writer.uint32(72).int32(message.fileType);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    VideoAnimatedSubAssetModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.VideoAssetModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.propertyKeyFrames && message.propertyKeyFrames.length))
                                        message.propertyKeyFrames = [];
                                    message.propertyKeyFrames.push($root.vesk.bm.draft.model.PropertyKeyFrame.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 2)
                                        break;
                                    message.externalAssetId = reader.string();
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 0)
                                        break;
                                    message.outputWidth = reader.int32();
                                    continue;
                                }
                            case 5: {
                                    if (wireType !== 0)
                                        break;
                                    message.outputHeight = reader.int32();
                                    continue;
                                }
                            case 6: {
                                    if (wireType !== 2)
                                        break;
                                    message.cropOptions = $root.vesk.bm.draft.model.CropOptions.decode(reader, reader.size(), $undefined, _depth + 1, message.cropOptions);
                                    continue;
                                }
                            case 7: {
                                    if (wireType !== 0)
                                        break;
                                    message.bindTrackId = reader.int64();
                                    continue;
                                }
                            case 8: {
                                    if (wireType !== 1)
                                        break;
                                    message.duration = reader.double();
                                    continue;
                                }
                            case 9: {
                                    if (wireType !== 0)
                                        break;
                                    message.fileType = reader.int32();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    VideoAnimatedSubAssetModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.VideoAssetModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        if (message.propertyKeyFrames != null && $Object.hasOwnProperty.call(message, "propertyKeyFrames")) {
                            if (!$Array.isArray(message.propertyKeyFrames))
                                return "propertyKeyFrames: array expected";
                            for (let i = 0; i < message.propertyKeyFrames.length; ++i) {
                                let error = $root.vesk.bm.draft.model.PropertyKeyFrame.verify(message.propertyKeyFrames[i], _depth + 1);
                                if (error)
                                    return "propertyKeyFrames." + error;
                            }
                        }
                        if (message.externalAssetId != null && $Object.hasOwnProperty.call(message, "externalAssetId"))
                            if (!$util.isString(message.externalAssetId))
                                return "externalAssetId: string expected";
                        if (message.outputWidth != null && $Object.hasOwnProperty.call(message, "outputWidth"))
                            if (!$protobuf.isInt32(message.outputWidth))
                                return "outputWidth: integer expected";
                        if (message.outputHeight != null && $Object.hasOwnProperty.call(message, "outputHeight"))
                            if (!$protobuf.isInt32(message.outputHeight))
                                return "outputHeight: integer expected";
                        if (message.cropOptions != null && $Object.hasOwnProperty.call(message, "cropOptions")) {
                            let error = $root.vesk.bm.draft.model.CropOptions.verify(message.cropOptions, _depth + 1);
                            if (error)
                                return "cropOptions." + error;
                        }
                        if (message.bindTrackId != null && $Object.hasOwnProperty.call(message, "bindTrackId"))
                            if (!$protobuf.isInt64(message.bindTrackId))
                                return "bindTrackId: integer expected";
                        if (message.duration != null && $Object.hasOwnProperty.call(message, "duration"))
                            if (typeof message.duration !== "number")
                                return "duration: number expected";
                        if (message.fileType != null && $Object.hasOwnProperty.call(message, "fileType"))
                            if (!$protobuf.isInt32(message.fileType))
                                return "fileType: integer expected";
                        return null;
                    };

                    return VideoAnimatedSubAssetModel;
                })();

                model.SubtitleStickerAssetModel = (function() {

                    const SubtitleStickerAssetModel = function (properties) {
                        this.propertyKeyFrames = [];
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    SubtitleStickerAssetModel.prototype.base = $undefined;
                    SubtitleStickerAssetModel.prototype.textModel = $undefined;
                    SubtitleStickerAssetModel.prototype.propertyKeyFrames = $util.emptyArray;

                    SubtitleStickerAssetModel.create = function(properties) {
                        return new SubtitleStickerAssetModel(properties);
                    };

                    SubtitleStickerAssetModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.VideoAssetModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.textModel != null && $Object.hasOwnProperty.call(message, "textModel"))
                            $root.vesk.bm.draft.model.TextModel.encode(message.textModel, writer.uint32(18).fork(), _depth + 1).ldelim();
                        if (message.propertyKeyFrames != null && message.propertyKeyFrames.length)
                            for (let i = 0; i < message.propertyKeyFrames.length; ++i)
                                $root.vesk.bm.draft.model.PropertyKeyFrame.encode(message.propertyKeyFrames[i], writer.uint32(26).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    SubtitleStickerAssetModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.VideoAssetModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    message.textModel = $root.vesk.bm.draft.model.TextModel.decode(reader, reader.size(), $undefined, _depth + 1, message.textModel);
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.propertyKeyFrames && message.propertyKeyFrames.length))
                                        message.propertyKeyFrames = [];
                                    message.propertyKeyFrames.push($root.vesk.bm.draft.model.PropertyKeyFrame.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    SubtitleStickerAssetModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.VideoAssetModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        if (message.textModel != null && $Object.hasOwnProperty.call(message, "textModel")) {
                            let error = $root.vesk.bm.draft.model.TextModel.verify(message.textModel, _depth + 1);
                            if (error)
                                return "textModel." + error;
                        }
                        if (message.propertyKeyFrames != null && $Object.hasOwnProperty.call(message, "propertyKeyFrames")) {
                            if (!$Array.isArray(message.propertyKeyFrames))
                                return "propertyKeyFrames: array expected";
                            for (let i = 0; i < message.propertyKeyFrames.length; ++i) {
                                let error = $root.vesk.bm.draft.model.PropertyKeyFrame.verify(message.propertyKeyFrames[i], _depth + 1);
                                if (error)
                                    return "propertyKeyFrames." + error;
                            }
                        }
                        return null;
                    };

                    return SubtitleStickerAssetModel;
                })();

                model.CompTextAssetModel = (function() {

                    const CompTextAssetModel = function (properties) {
                        this.propertyKeyFrames = [];
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    CompTextAssetModel.prototype.base = $undefined;
                    CompTextAssetModel.prototype.compInfo = $undefined;
                    CompTextAssetModel.prototype.propertyKeyFrames = $util.emptyArray;
                    CompTextAssetModel.prototype.bindTrackId = $util.Long ? $util.Long.fromBits(0,0,false) : 0;

                    CompTextAssetModel.create = function(properties) {
                        return new CompTextAssetModel(properties);
                    };

                    CompTextAssetModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.VideoAssetModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.compInfo != null && $Object.hasOwnProperty.call(message, "compInfo"))
                            $root.vesk.bm.draft.model.CompTextInfoModel.encode(message.compInfo, writer.uint32(18).fork(), _depth + 1).ldelim();
                        if (message.propertyKeyFrames != null && message.propertyKeyFrames.length)
                            for (let i = 0; i < message.propertyKeyFrames.length; ++i)
                                $root.vesk.bm.draft.model.PropertyKeyFrame.encode(message.propertyKeyFrames[i], writer.uint32(26).fork(), _depth + 1).ldelim();
                        if (message.bindTrackId != null && $Object.hasOwnProperty.call(message, "bindTrackId"))
                            writer.uint32(32).int64(message.bindTrackId);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    CompTextAssetModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.VideoAssetModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    message.compInfo = $root.vesk.bm.draft.model.CompTextInfoModel.decode(reader, reader.size(), $undefined, _depth + 1, message.compInfo);
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.propertyKeyFrames && message.propertyKeyFrames.length))
                                        message.propertyKeyFrames = [];
                                    message.propertyKeyFrames.push($root.vesk.bm.draft.model.PropertyKeyFrame.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 0)
                                        break;
                                    message.bindTrackId = reader.int64();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    CompTextAssetModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.VideoAssetModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        if (message.compInfo != null && $Object.hasOwnProperty.call(message, "compInfo")) {
                            let error = $root.vesk.bm.draft.model.CompTextInfoModel.verify(message.compInfo, _depth + 1);
                            if (error)
                                return "compInfo." + error;
                        }
                        if (message.propertyKeyFrames != null && $Object.hasOwnProperty.call(message, "propertyKeyFrames")) {
                            if (!$Array.isArray(message.propertyKeyFrames))
                                return "propertyKeyFrames: array expected";
                            for (let i = 0; i < message.propertyKeyFrames.length; ++i) {
                                let error = $root.vesk.bm.draft.model.PropertyKeyFrame.verify(message.propertyKeyFrames[i], _depth + 1);
                                if (error)
                                    return "propertyKeyFrames." + error;
                            }
                        }
                        if (message.bindTrackId != null && $Object.hasOwnProperty.call(message, "bindTrackId"))
                            if (!$protobuf.isInt64(message.bindTrackId))
                                return "bindTrackId: integer expected";
                        return null;
                    };

                    return CompTextAssetModel;
                })();

                model.CompTextInfoModel = (function() {

                    const CompTextInfoModel = function (properties) {
                        this.layerInfos = [];
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    CompTextInfoModel.prototype.layerInfos = $util.emptyArray;
                    CompTextInfoModel.prototype.resource = $undefined;

                    CompTextInfoModel.create = function(properties) {
                        return new CompTextInfoModel(properties);
                    };

                    CompTextInfoModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.layerInfos != null && message.layerInfos.length)
                            for (let i = 0; i < message.layerInfos.length; ++i)
                                $root.vesk.bm.draft.model.CompTextLayerInfoModel.encode(message.layerInfos[i], writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.resource != null && $Object.hasOwnProperty.call(message, "resource"))
                            $root.vesk.bm.draft.model.TextResource.encode(message.resource, writer.uint32(18).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    CompTextInfoModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.layerInfos && message.layerInfos.length))
                                        message.layerInfos = [];
                                    message.layerInfos.push($root.vesk.bm.draft.model.CompTextLayerInfoModel.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    message.resource = $root.vesk.bm.draft.model.TextResource.decode(reader, reader.size(), $undefined, _depth + 1, message.resource);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    CompTextInfoModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.layerInfos != null && $Object.hasOwnProperty.call(message, "layerInfos")) {
                            if (!$Array.isArray(message.layerInfos))
                                return "layerInfos: array expected";
                            for (let i = 0; i < message.layerInfos.length; ++i) {
                                let error = $root.vesk.bm.draft.model.CompTextLayerInfoModel.verify(message.layerInfos[i], _depth + 1);
                                if (error)
                                    return "layerInfos." + error;
                            }
                        }
                        if (message.resource != null && $Object.hasOwnProperty.call(message, "resource")) {
                            let error = $root.vesk.bm.draft.model.TextResource.verify(message.resource, _depth + 1);
                            if (error)
                                return "resource." + error;
                        }
                        return null;
                    };

                    return CompTextInfoModel;
                })();

                model.CompTextLayerInfoModel = (function() {

                    const CompTextLayerInfoModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    CompTextLayerInfoModel.prototype.textInfo = $undefined;

                    CompTextLayerInfoModel.create = function(properties) {
                        return new CompTextLayerInfoModel(properties);
                    };

                    CompTextLayerInfoModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.textInfo != null && $Object.hasOwnProperty.call(message, "textInfo"))
                            $root.vesk.bm.draft.model.TextInfoModel.encode(message.textInfo, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    CompTextLayerInfoModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.textInfo = $root.vesk.bm.draft.model.TextInfoModel.decode(reader, reader.size(), $undefined, _depth + 1, message.textInfo);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    CompTextLayerInfoModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.textInfo != null && $Object.hasOwnProperty.call(message, "textInfo")) {
                            let error = $root.vesk.bm.draft.model.TextInfoModel.verify(message.textInfo, _depth + 1);
                            if (error)
                                return "textInfo." + error;
                        }
                        return null;
                    };

                    return CompTextLayerInfoModel;
                })();

                model.TextInfoModel = (function() {

                    const TextInfoModel = function (properties) {
                        this.stroke = [];
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    TextInfoModel.prototype.text = "";
                    TextInfoModel.prototype.textColor = 0;
                    TextInfoModel.prototype.textColorAlpha = 0;
                    TextInfoModel.prototype.scale = 0;
                    TextInfoModel.prototype.autoWrap = $undefined;
                    TextInfoModel.prototype.fontId = "";
                    TextInfoModel.prototype.alignType = 0;
                    TextInfoModel.prototype.thickness = false;
                    TextInfoModel.prototype.italic = false;
                    TextInfoModel.prototype.stroke = $util.emptyArray;
                    TextInfoModel.prototype.shadowColor = 0;
                    TextInfoModel.prototype.shadowIntensity = 0;
                    TextInfoModel.prototype.shadowAlpha = 0;
                    TextInfoModel.prototype.underline = false;
                    TextInfoModel.prototype.letterSpace = 0;
                    TextInfoModel.prototype.lineSpace = 0;
                    TextInfoModel.prototype.shadowShift = $undefined;

                    TextInfoModel.create = function(properties) {
                        return new TextInfoModel(properties);
                    };

                    TextInfoModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.text != null && $Object.hasOwnProperty.call(message, "text"))
                            writer.uint32(10).string(message.text);
                        if (message.textColor != null && $Object.hasOwnProperty.call(message, "textColor"))
                            writer.uint32(16).int32(message.textColor);
                        if (message.textColorAlpha != null && $Object.hasOwnProperty.call(message, "textColorAlpha"))
                            writer.uint32(24).int32(message.textColorAlpha);
                        if (message.scale != null && $Object.hasOwnProperty.call(message, "scale"))
                            writer.uint32(33).double(message.scale);
                        if (message.autoWrap != null && $Object.hasOwnProperty.call(message, "autoWrap"))
                            $root.vesk.bm.draft.model.AutoWrap.encode(message.autoWrap, writer.uint32(42).fork(), _depth + 1).ldelim();
                        if (message.fontId != null && $Object.hasOwnProperty.call(message, "fontId"))
                            writer.uint32(50).string(message.fontId);
                        if (message.alignType != null && $Object.hasOwnProperty.call(message, "alignType"))
                            writer.uint32(56).int32(message.alignType);
                        if (message.thickness != null && $Object.hasOwnProperty.call(message, "thickness"))
                            writer.uint32(64).bool(message.thickness);
                        if (message.italic != null && $Object.hasOwnProperty.call(message, "italic"))
                            writer.uint32(72).bool(message.italic);
                        if (message.stroke != null && message.stroke.length)
                            for (let i = 0; i < message.stroke.length; ++i)
                                $root.vesk.bm.draft.model.Stroke.encode(message.stroke[i], writer.uint32(82).fork(), _depth + 1).ldelim();
                        if (message.shadowColor != null && $Object.hasOwnProperty.call(message, "shadowColor"))
                            writer.uint32(88).int32(message.shadowColor);
                        if (message.shadowIntensity != null && $Object.hasOwnProperty.call(message, "shadowIntensity"))
                            writer.uint32(96).int32(message.shadowIntensity);
                        if (message.shadowAlpha != null && $Object.hasOwnProperty.call(message, "shadowAlpha"))
                            writer.uint32(104).int32(message.shadowAlpha);
                        if (message.underline != null && $Object.hasOwnProperty.call(message, "underline"))
                            writer.uint32(112).bool(message.underline);
                        if (message.letterSpace != null && $Object.hasOwnProperty.call(message, "letterSpace"))
                            writer.uint32(121).double(message.letterSpace);
                        if (message.lineSpace != null && $Object.hasOwnProperty.call(message, "lineSpace"))
                            writer.uint32(129).double(message.lineSpace);
                        if (message.shadowShift != null && $Object.hasOwnProperty.call(message, "shadowShift"))
                            $root.vesk.bm.draft.model.Shift.encode(message.shadowShift, writer.uint32(138).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    TextInfoModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.text = reader.string();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 0)
                                        break;
                                    message.textColor = reader.int32();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 0)
                                        break;
                                    message.textColorAlpha = reader.int32();
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 1)
                                        break;
                                    message.scale = reader.double();
                                    continue;
                                }
                            case 5: {
                                    if (wireType !== 2)
                                        break;
                                    message.autoWrap = $root.vesk.bm.draft.model.AutoWrap.decode(reader, reader.size(), $undefined, _depth + 1, message.autoWrap);
                                    continue;
                                }
                            case 6: {
                                    if (wireType !== 2)
                                        break;
                                    message.fontId = reader.string();
                                    continue;
                                }
                            case 7: {
                                    if (wireType !== 0)
                                        break;
                                    message.alignType = reader.int32();
                                    continue;
                                }
                            case 8: {
                                    if (wireType !== 0)
                                        break;
                                    message.thickness = reader.bool();
                                    continue;
                                }
                            case 9: {
                                    if (wireType !== 0)
                                        break;
                                    message.italic = reader.bool();
                                    continue;
                                }
                            case 10: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.stroke && message.stroke.length))
                                        message.stroke = [];
                                    message.stroke.push($root.vesk.bm.draft.model.Stroke.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 11: {
                                    if (wireType !== 0)
                                        break;
                                    message.shadowColor = reader.int32();
                                    continue;
                                }
                            case 12: {
                                    if (wireType !== 0)
                                        break;
                                    message.shadowIntensity = reader.int32();
                                    continue;
                                }
                            case 13: {
                                    if (wireType !== 0)
                                        break;
                                    message.shadowAlpha = reader.int32();
                                    continue;
                                }
                            case 14: {
                                    if (wireType !== 0)
                                        break;
                                    message.underline = reader.bool();
                                    continue;
                                }
                            case 15: {
                                    if (wireType !== 1)
                                        break;
                                    message.letterSpace = reader.double();
                                    continue;
                                }
                            case 16: {
                                    if (wireType !== 1)
                                        break;
                                    message.lineSpace = reader.double();
                                    continue;
                                }
                            case 17: {
                                    if (wireType !== 2)
                                        break;
                                    message.shadowShift = $root.vesk.bm.draft.model.Shift.decode(reader, reader.size(), $undefined, _depth + 1, message.shadowShift);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    TextInfoModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.text != null && $Object.hasOwnProperty.call(message, "text"))
                            if (!$util.isString(message.text))
                                return "text: string expected";
                        if (message.textColor != null && $Object.hasOwnProperty.call(message, "textColor"))
                            if (!$protobuf.isInt32(message.textColor))
                                return "textColor: integer expected";
                        if (message.textColorAlpha != null && $Object.hasOwnProperty.call(message, "textColorAlpha"))
                            if (!$protobuf.isInt32(message.textColorAlpha))
                                return "textColorAlpha: integer expected";
                        if (message.scale != null && $Object.hasOwnProperty.call(message, "scale"))
                            if (typeof message.scale !== "number")
                                return "scale: number expected";
                        if (message.autoWrap != null && $Object.hasOwnProperty.call(message, "autoWrap")) {
                            let error = $root.vesk.bm.draft.model.AutoWrap.verify(message.autoWrap, _depth + 1);
                            if (error)
                                return "autoWrap." + error;
                        }
                        if (message.fontId != null && $Object.hasOwnProperty.call(message, "fontId"))
                            if (!$util.isString(message.fontId))
                                return "fontId: string expected";
                        if (message.alignType != null && $Object.hasOwnProperty.call(message, "alignType"))
                            if (!$protobuf.isInt32(message.alignType))
                                return "alignType: integer expected";
                        if (message.thickness != null && $Object.hasOwnProperty.call(message, "thickness"))
                            if (typeof message.thickness !== "boolean")
                                return "thickness: boolean expected";
                        if (message.italic != null && $Object.hasOwnProperty.call(message, "italic"))
                            if (typeof message.italic !== "boolean")
                                return "italic: boolean expected";
                        if (message.stroke != null && $Object.hasOwnProperty.call(message, "stroke")) {
                            if (!$Array.isArray(message.stroke))
                                return "stroke: array expected";
                            for (let i = 0; i < message.stroke.length; ++i) {
                                let error = $root.vesk.bm.draft.model.Stroke.verify(message.stroke[i], _depth + 1);
                                if (error)
                                    return "stroke." + error;
                            }
                        }
                        if (message.shadowColor != null && $Object.hasOwnProperty.call(message, "shadowColor"))
                            if (!$protobuf.isInt32(message.shadowColor))
                                return "shadowColor: integer expected";
                        if (message.shadowIntensity != null && $Object.hasOwnProperty.call(message, "shadowIntensity"))
                            if (!$protobuf.isInt32(message.shadowIntensity))
                                return "shadowIntensity: integer expected";
                        if (message.shadowAlpha != null && $Object.hasOwnProperty.call(message, "shadowAlpha"))
                            if (!$protobuf.isInt32(message.shadowAlpha))
                                return "shadowAlpha: integer expected";
                        if (message.underline != null && $Object.hasOwnProperty.call(message, "underline"))
                            if (typeof message.underline !== "boolean")
                                return "underline: boolean expected";
                        if (message.letterSpace != null && $Object.hasOwnProperty.call(message, "letterSpace"))
                            if (typeof message.letterSpace !== "number")
                                return "letterSpace: number expected";
                        if (message.lineSpace != null && $Object.hasOwnProperty.call(message, "lineSpace"))
                            if (typeof message.lineSpace !== "number")
                                return "lineSpace: number expected";
                        if (message.shadowShift != null && $Object.hasOwnProperty.call(message, "shadowShift")) {
                            let error = $root.vesk.bm.draft.model.Shift.verify(message.shadowShift, _depth + 1);
                            if (error)
                                return "shadowShift." + error;
                        }
                        return null;
                    };

                    return TextInfoModel;
                })();

                model.TextModel = (function() {

                    const TextModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    TextModel.prototype.text = "";
                    TextModel.prototype.textColor = 0;
                    TextModel.prototype.textColorAlpha = 0;
                    TextModel.prototype.scale = 0;
                    TextModel.prototype.autoWrap = $undefined;
                    TextModel.prototype.fontId = "";
                    TextModel.prototype.alignType = 0;

                    TextModel.create = function(properties) {
                        return new TextModel(properties);
                    };

                    TextModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.text != null && $Object.hasOwnProperty.call(message, "text"))
                            writer.uint32(10).string(message.text);
                        if (message.textColor != null && $Object.hasOwnProperty.call(message, "textColor"))
                            writer.uint32(16).int32(message.textColor);
                        if (message.textColorAlpha != null && $Object.hasOwnProperty.call(message, "textColorAlpha"))
                            writer.uint32(24).int32(message.textColorAlpha);
                        if (message.scale != null && $Object.hasOwnProperty.call(message, "scale"))
                            writer.uint32(33).double(message.scale);
                        if (message.autoWrap != null && $Object.hasOwnProperty.call(message, "autoWrap"))
                            $root.vesk.bm.draft.model.AutoWrap.encode(message.autoWrap, writer.uint32(42).fork(), _depth + 1).ldelim();
                        if (message.fontId != null && $Object.hasOwnProperty.call(message, "fontId"))
                            writer.uint32(50).string(message.fontId);
                        if (message.alignType != null && $Object.hasOwnProperty.call(message, "alignType"))
                            writer.uint32(56).int32(message.alignType);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    TextModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.text = reader.string();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 0)
                                        break;
                                    message.textColor = reader.int32();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 0)
                                        break;
                                    message.textColorAlpha = reader.int32();
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 1)
                                        break;
                                    message.scale = reader.double();
                                    continue;
                                }
                            case 5: {
                                    if (wireType !== 2)
                                        break;
                                    message.autoWrap = $root.vesk.bm.draft.model.AutoWrap.decode(reader, reader.size(), $undefined, _depth + 1, message.autoWrap);
                                    continue;
                                }
                            case 6: {
                                    if (wireType !== 2)
                                        break;
                                    message.fontId = reader.string();
                                    continue;
                                }
                            case 7: {
                                    if (wireType !== 0)
                                        break;
                                    message.alignType = reader.int32();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    TextModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.text != null && $Object.hasOwnProperty.call(message, "text"))
                            if (!$util.isString(message.text))
                                return "text: string expected";
                        if (message.textColor != null && $Object.hasOwnProperty.call(message, "textColor"))
                            if (!$protobuf.isInt32(message.textColor))
                                return "textColor: integer expected";
                        if (message.textColorAlpha != null && $Object.hasOwnProperty.call(message, "textColorAlpha"))
                            if (!$protobuf.isInt32(message.textColorAlpha))
                                return "textColorAlpha: integer expected";
                        if (message.scale != null && $Object.hasOwnProperty.call(message, "scale"))
                            if (typeof message.scale !== "number")
                                return "scale: number expected";
                        if (message.autoWrap != null && $Object.hasOwnProperty.call(message, "autoWrap")) {
                            let error = $root.vesk.bm.draft.model.AutoWrap.verify(message.autoWrap, _depth + 1);
                            if (error)
                                return "autoWrap." + error;
                        }
                        if (message.fontId != null && $Object.hasOwnProperty.call(message, "fontId"))
                            if (!$util.isString(message.fontId))
                                return "fontId: string expected";
                        if (message.alignType != null && $Object.hasOwnProperty.call(message, "alignType"))
                            if (!$protobuf.isInt32(message.alignType))
                                return "alignType: integer expected";
                        return null;
                    };

                    return TextModel;
                })();

                model.AutoWrap = (function() {

                    const AutoWrap = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    AutoWrap.prototype.currentScale = 0;
                    AutoWrap.prototype.hadAdjustMaxWidth = false;
                    AutoWrap.prototype.docWidth = 0;

                    AutoWrap.create = function(properties) {
                        return new AutoWrap(properties);
                    };

                    AutoWrap.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.currentScale != null && $Object.hasOwnProperty.call(message, "currentScale"))
                            writer.uint32(9).double(message.currentScale);
                        if (message.hadAdjustMaxWidth != null && $Object.hasOwnProperty.call(message, "hadAdjustMaxWidth"))
                            writer.uint32(16).bool(message.hadAdjustMaxWidth);
                        if (message.docWidth != null && $Object.hasOwnProperty.call(message, "docWidth"))
                            writer.uint32(25).double(message.docWidth);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    AutoWrap.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 1)
                                        break;
                                    message.currentScale = reader.double();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 0)
                                        break;
                                    message.hadAdjustMaxWidth = reader.bool();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 1)
                                        break;
                                    message.docWidth = reader.double();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    AutoWrap.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.currentScale != null && $Object.hasOwnProperty.call(message, "currentScale"))
                            if (typeof message.currentScale !== "number")
                                return "currentScale: number expected";
                        if (message.hadAdjustMaxWidth != null && $Object.hasOwnProperty.call(message, "hadAdjustMaxWidth"))
                            if (typeof message.hadAdjustMaxWidth !== "boolean")
                                return "hadAdjustMaxWidth: boolean expected";
                        if (message.docWidth != null && $Object.hasOwnProperty.call(message, "docWidth"))
                            if (typeof message.docWidth !== "number")
                                return "docWidth: number expected";
                        return null;
                    };

                    return AutoWrap;
                })();

                model.Shift = (function() {

                    const Shift = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    Shift.prototype.x = 0;
                    Shift.prototype.y = 0;

                    Shift.create = function(properties) {
                        return new Shift(properties);
                    };

                    Shift.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.x != null && $Object.hasOwnProperty.call(message, "x"))
                            writer.uint32(9).double(message.x);
                        if (message.y != null && $Object.hasOwnProperty.call(message, "y"))
                            writer.uint32(17).double(message.y);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    Shift.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 1)
                                        break;
                                    message.x = reader.double();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 1)
                                        break;
                                    message.y = reader.double();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    Shift.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.x != null && $Object.hasOwnProperty.call(message, "x"))
                            if (typeof message.x !== "number")
                                return "x: number expected";
                        if (message.y != null && $Object.hasOwnProperty.call(message, "y"))
                            if (typeof message.y !== "number")
                                return "y: number expected";
                        return null;
                    };

                    return Shift;
                })();

                model.Stroke = (function() {

                    const Stroke = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    Stroke.prototype.color = 0;
                    Stroke.prototype.width = 0;

                    Stroke.create = function(properties) {
                        return new Stroke(properties);
                    };

                    Stroke.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.color != null && $Object.hasOwnProperty.call(message, "color"))
                            writer.uint32(8).int32(message.color);
                        if (message.width != null && $Object.hasOwnProperty.call(message, "width"))
                            writer.uint32(17).double(message.width);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    Stroke.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 0)
                                        break;
                                    message.color = reader.int32();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 1)
                                        break;
                                    message.width = reader.double();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    Stroke.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.color != null && $Object.hasOwnProperty.call(message, "color"))
                            if (!$protobuf.isInt32(message.color))
                                return "color: integer expected";
                        if (message.width != null && $Object.hasOwnProperty.call(message, "width"))
                            if (typeof message.width !== "number")
                                return "width: number expected";
                        return null;
                    };

                    return Stroke;
                })();

                model.PropertyKeyFrame = (function() {

                    const PropertyKeyFrame = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    PropertyKeyFrame.prototype.startTime = 0;
                    PropertyKeyFrame.prototype.assetTransform = $undefined;
                    PropertyKeyFrame.prototype.maskOption = $undefined;
                    PropertyKeyFrame.prototype.adjustValues = $undefined;
                    PropertyKeyFrame.prototype.volume = 0;
                    PropertyKeyFrame.prototype.filterIntensity = 0;

                    PropertyKeyFrame.create = function(properties) {
                        return new PropertyKeyFrame(properties);
                    };

                    PropertyKeyFrame.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.startTime != null && $Object.hasOwnProperty.call(message, "startTime"))
                            writer.uint32(9).double(message.startTime);
                        if (message.assetTransform != null && $Object.hasOwnProperty.call(message, "assetTransform"))
                            $root.vesk.bm.draft.model.AssetTransform.encode(message.assetTransform, writer.uint32(18).fork(), _depth + 1).ldelim();
                        if (message.maskOption != null && $Object.hasOwnProperty.call(message, "maskOption"))
                            $root.vesk.bm.draft.model.MaskOption.encode(message.maskOption, writer.uint32(26).fork(), _depth + 1).ldelim();
                        if (message.adjustValues != null && $Object.hasOwnProperty.call(message, "adjustValues"))
                            $root.vesk.bm.draft.model.EffectBasicAdjustValues.encode(message.adjustValues, writer.uint32(34).fork(), _depth + 1).ldelim();
                        if (message.volume != null && $Object.hasOwnProperty.call(message, "volume"))
                            writer.uint32(41).double(message.volume);
                        if (message.filterIntensity != null && $Object.hasOwnProperty.call(message, "filterIntensity"))
                            writer.uint32(49).double(message.filterIntensity);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    PropertyKeyFrame.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 1)
                                        break;
                                    message.startTime = reader.double();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    message.assetTransform = $root.vesk.bm.draft.model.AssetTransform.decode(reader, reader.size(), $undefined, _depth + 1, message.assetTransform);
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 2)
                                        break;
                                    message.maskOption = $root.vesk.bm.draft.model.MaskOption.decode(reader, reader.size(), $undefined, _depth + 1, message.maskOption);
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 2)
                                        break;
                                    message.adjustValues = $root.vesk.bm.draft.model.EffectBasicAdjustValues.decode(reader, reader.size(), $undefined, _depth + 1, message.adjustValues);
                                    continue;
                                }
                            case 5: {
                                    if (wireType !== 1)
                                        break;
                                    message.volume = reader.double();
                                    continue;
                                }
                            case 6: {
                                    if (wireType !== 1)
                                        break;
                                    message.filterIntensity = reader.double();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    PropertyKeyFrame.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.startTime != null && $Object.hasOwnProperty.call(message, "startTime"))
                            if (typeof message.startTime !== "number")
                                return "startTime: number expected";
                        if (message.assetTransform != null && $Object.hasOwnProperty.call(message, "assetTransform")) {
                            let error = $root.vesk.bm.draft.model.AssetTransform.verify(message.assetTransform, _depth + 1);
                            if (error)
                                return "assetTransform." + error;
                        }
                        if (message.maskOption != null && $Object.hasOwnProperty.call(message, "maskOption")) {
                            let error = $root.vesk.bm.draft.model.MaskOption.verify(message.maskOption, _depth + 1);
                            if (error)
                                return "maskOption." + error;
                        }
                        if (message.adjustValues != null && $Object.hasOwnProperty.call(message, "adjustValues")) {
                            let error = $root.vesk.bm.draft.model.EffectBasicAdjustValues.verify(message.adjustValues, _depth + 1);
                            if (error)
                                return "adjustValues." + error;
                        }
                        if (message.volume != null && $Object.hasOwnProperty.call(message, "volume"))
                            if (typeof message.volume !== "number")
                                return "volume: number expected";
                        if (message.filterIntensity != null && $Object.hasOwnProperty.call(message, "filterIntensity"))
                            if (typeof message.filterIntensity !== "number")
                                return "filterIntensity: number expected";
                        return null;
                    };

                    return PropertyKeyFrame;
                })();

                model.AssetTransform = (function() {

                    const AssetTransform = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    AssetTransform.prototype.anchorX = 0;
                    AssetTransform.prototype.anchorY = 0;
                    AssetTransform.prototype.positionX = 0;
                    AssetTransform.prototype.positionY = 0;
                    AssetTransform.prototype.scaleX = 0;
                    AssetTransform.prototype.scaleY = 0;
                    AssetTransform.prototype.rotate = 0;
                    AssetTransform.prototype.transparent = 0;

                    AssetTransform.create = function(properties) {
                        return new AssetTransform(properties);
                    };

                    AssetTransform.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.anchorX != null && $Object.hasOwnProperty.call(message, "anchorX"))
                            writer.uint32(9).double(message.anchorX);
                        if (message.anchorY != null && $Object.hasOwnProperty.call(message, "anchorY"))
                            writer.uint32(17).double(message.anchorY);
                        if (message.positionX != null && $Object.hasOwnProperty.call(message, "positionX"))
                            writer.uint32(25).double(message.positionX);
                        if (message.positionY != null && $Object.hasOwnProperty.call(message, "positionY"))
                            writer.uint32(33).double(message.positionY);
                        if (message.scaleX != null && $Object.hasOwnProperty.call(message, "scaleX"))
                            writer.uint32(41).double(message.scaleX);
                        if (message.scaleY != null && $Object.hasOwnProperty.call(message, "scaleY"))
                            writer.uint32(49).double(message.scaleY);
                        if (message.rotate != null && $Object.hasOwnProperty.call(message, "rotate"))
                            writer.uint32(57).double(message.rotate);
                        if (message.transparent != null && $Object.hasOwnProperty.call(message, "transparent"))
                            writer.uint32(65).double(message.transparent);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    AssetTransform.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 1)
                                        break;
                                    message.anchorX = reader.double();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 1)
                                        break;
                                    message.anchorY = reader.double();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 1)
                                        break;
                                    message.positionX = reader.double();
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 1)
                                        break;
                                    message.positionY = reader.double();
                                    continue;
                                }
                            case 5: {
                                    if (wireType !== 1)
                                        break;
                                    message.scaleX = reader.double();
                                    continue;
                                }
                            case 6: {
                                    if (wireType !== 1)
                                        break;
                                    message.scaleY = reader.double();
                                    continue;
                                }
                            case 7: {
                                    if (wireType !== 1)
                                        break;
                                    message.rotate = reader.double();
                                    continue;
                                }
                            case 8: {
                                    if (wireType !== 1)
                                        break;
                                    message.transparent = reader.double();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    AssetTransform.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.anchorX != null && $Object.hasOwnProperty.call(message, "anchorX"))
                            if (typeof message.anchorX !== "number")
                                return "anchorX: number expected";
                        if (message.anchorY != null && $Object.hasOwnProperty.call(message, "anchorY"))
                            if (typeof message.anchorY !== "number")
                                return "anchorY: number expected";
                        if (message.positionX != null && $Object.hasOwnProperty.call(message, "positionX"))
                            if (typeof message.positionX !== "number")
                                return "positionX: number expected";
                        if (message.positionY != null && $Object.hasOwnProperty.call(message, "positionY"))
                            if (typeof message.positionY !== "number")
                                return "positionY: number expected";
                        if (message.scaleX != null && $Object.hasOwnProperty.call(message, "scaleX"))
                            if (typeof message.scaleX !== "number")
                                return "scaleX: number expected";
                        if (message.scaleY != null && $Object.hasOwnProperty.call(message, "scaleY"))
                            if (typeof message.scaleY !== "number")
                                return "scaleY: number expected";
                        if (message.rotate != null && $Object.hasOwnProperty.call(message, "rotate"))
                            if (typeof message.rotate !== "number")
                                return "rotate: number expected";
                        if (message.transparent != null && $Object.hasOwnProperty.call(message, "transparent"))
                            if (typeof message.transparent !== "number")
                                return "transparent: number expected";
                        return null;
                    };

                    return AssetTransform;
                })();

                model.MaskOption = (function() {

                    const MaskOption = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    MaskOption.prototype.type = 0;
                    MaskOption.prototype.id = "";
                    MaskOption.prototype.path = "";
                    MaskOption.prototype.transform = $undefined;
                    MaskOption.prototype.blurRadius = 0;
                    MaskOption.prototype.borderRadius = 0;
                    MaskOption.prototype.reverse = false;

                    MaskOption.create = function(properties) {
                        return new MaskOption(properties);
                    };

                    MaskOption.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.type != null && $Object.hasOwnProperty.call(message, "type"))
                            writer.uint32(8).int32(message.type);
                        if (message.id != null && $Object.hasOwnProperty.call(message, "id"))
                            writer.uint32(18).string(message.id);
                        if (message.path != null && $Object.hasOwnProperty.call(message, "path"))
                            writer.uint32(26).string(message.path);
                        if (message.transform != null && $Object.hasOwnProperty.call(message, "transform"))
                            $root.vesk.bm.draft.model.AssetTransform.encode(message.transform, writer.uint32(34).fork(), _depth + 1).ldelim();
                        if (message.blurRadius != null && $Object.hasOwnProperty.call(message, "blurRadius"))
                            writer.uint32(41).double(message.blurRadius);
                        if (message.borderRadius != null && $Object.hasOwnProperty.call(message, "borderRadius"))
                            writer.uint32(49).double(message.borderRadius);
                        if (message.reverse != null && $Object.hasOwnProperty.call(message, "reverse"))
                            writer.uint32(56).bool(message.reverse);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    MaskOption.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message, value;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 0)
                                        break;
                                    value = reader.int32();
                                    if ($root.vesk.bm.draft.model.MaskType[value] !== $undefined)
                                        message.type = value;
                                    else if (!reader.discardUnknown) {
                                        $util.makeProp(message, "$unknowns", false);
                                        (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                                    }
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    message.id = reader.string();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 2)
                                        break;
                                    message.path = reader.string();
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 2)
                                        break;
                                    message.transform = $root.vesk.bm.draft.model.AssetTransform.decode(reader, reader.size(), $undefined, _depth + 1, message.transform);
                                    continue;
                                }
                            case 5: {
                                    if (wireType !== 1)
                                        break;
                                    message.blurRadius = reader.double();
                                    continue;
                                }
                            case 6: {
                                    if (wireType !== 1)
                                        break;
                                    message.borderRadius = reader.double();
                                    continue;
                                }
                            case 7: {
                                    if (wireType !== 0)
                                        break;
                                    message.reverse = reader.bool();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    MaskOption.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.type != null && $Object.hasOwnProperty.call(message, "type"))
                            switch (message.type) {
                            default:
                                return "type: enum value expected";
                            case 0:
                            case 1:
                            case 2:
                            case 3:
                            case 4:
                            case 5:
                            case 6:
                            case 7:
                                break;
                            }
                        if (message.id != null && $Object.hasOwnProperty.call(message, "id"))
                            if (!$util.isString(message.id))
                                return "id: string expected";
                        if (message.path != null && $Object.hasOwnProperty.call(message, "path"))
                            if (!$util.isString(message.path))
                                return "path: string expected";
                        if (message.transform != null && $Object.hasOwnProperty.call(message, "transform")) {
                            let error = $root.vesk.bm.draft.model.AssetTransform.verify(message.transform, _depth + 1);
                            if (error)
                                return "transform." + error;
                        }
                        if (message.blurRadius != null && $Object.hasOwnProperty.call(message, "blurRadius"))
                            if (typeof message.blurRadius !== "number")
                                return "blurRadius: number expected";
                        if (message.borderRadius != null && $Object.hasOwnProperty.call(message, "borderRadius"))
                            if (typeof message.borderRadius !== "number")
                                return "borderRadius: number expected";
                        if (message.reverse != null && $Object.hasOwnProperty.call(message, "reverse"))
                            if (typeof message.reverse !== "boolean")
                                return "reverse: boolean expected";
                        return null;
                    };

                    return MaskOption;
                })();

                model.EffectBasicAdjustValues = (function() {

                    const EffectBasicAdjustValues = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    EffectBasicAdjustValues.prototype.brightness = 0;
                    EffectBasicAdjustValues.prototype.contrast = 0;
                    EffectBasicAdjustValues.prototype.saturation = 0;
                    EffectBasicAdjustValues.prototype.sharpness = 0;
                    EffectBasicAdjustValues.prototype.highlight = 0;
                    EffectBasicAdjustValues.prototype.shadow = 0;
                    EffectBasicAdjustValues.prototype.temperature = 0;
                    EffectBasicAdjustValues.prototype.tint = 0;
                    EffectBasicAdjustValues.prototype.fading = 0;
                    EffectBasicAdjustValues.prototype.vignette = 0;
                    EffectBasicAdjustValues.prototype.noise = 0;
                    EffectBasicAdjustValues.prototype.vibrance = 0;
                    EffectBasicAdjustValues.prototype.exposure = 0;
                    EffectBasicAdjustValues.prototype.temperature2 = 0;
                    EffectBasicAdjustValues.prototype.tint2 = 0;
                    EffectBasicAdjustValues.prototype.hsl = $undefined;

                    EffectBasicAdjustValues.create = function(properties) {
                        return new EffectBasicAdjustValues(properties);
                    };

                    EffectBasicAdjustValues.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.brightness != null && $Object.hasOwnProperty.call(message, "brightness"))
                            writer.uint32(9).double(message.brightness);
                        if (message.contrast != null && $Object.hasOwnProperty.call(message, "contrast"))
                            writer.uint32(17).double(message.contrast);
                        if (message.saturation != null && $Object.hasOwnProperty.call(message, "saturation"))
                            writer.uint32(25).double(message.saturation);
                        if (message.sharpness != null && $Object.hasOwnProperty.call(message, "sharpness"))
                            writer.uint32(33).double(message.sharpness);
                        if (message.highlight != null && $Object.hasOwnProperty.call(message, "highlight"))
                            writer.uint32(41).double(message.highlight);
                        if (message.shadow != null && $Object.hasOwnProperty.call(message, "shadow"))
                            writer.uint32(49).double(message.shadow);
                        if (message.temperature != null && $Object.hasOwnProperty.call(message, "temperature"))
                            writer.uint32(57).double(message.temperature);
                        if (message.tint != null && $Object.hasOwnProperty.call(message, "tint"))
                            writer.uint32(65).double(message.tint);
                        if (message.fading != null && $Object.hasOwnProperty.call(message, "fading"))
                            writer.uint32(73).double(message.fading);
                        if (message.vignette != null && $Object.hasOwnProperty.call(message, "vignette"))
                            writer.uint32(81).double(message.vignette);
                        if (message.noise != null && $Object.hasOwnProperty.call(message, "noise"))
                            writer.uint32(89).double(message.noise);
                        if (message.vibrance != null && $Object.hasOwnProperty.call(message, "vibrance"))
                            writer.uint32(97).double(message.vibrance);
                        if (message.exposure != null && $Object.hasOwnProperty.call(message, "exposure"))
                            writer.uint32(105).double(message.exposure);
                        if (message.temperature2 != null && $Object.hasOwnProperty.call(message, "temperature2"))
                            writer.uint32(113).double(message.temperature2);
                        if (message.tint2 != null && $Object.hasOwnProperty.call(message, "tint2"))
                            writer.uint32(121).double(message.tint2);
                        if (message.hsl != null && $Object.hasOwnProperty.call(message, "hsl"))
                            $root.vesk.bm.draft.model.HSL.encode(message.hsl, writer.uint32(130).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    EffectBasicAdjustValues.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 1)
                                        break;
                                    message.brightness = reader.double();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 1)
                                        break;
                                    message.contrast = reader.double();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 1)
                                        break;
                                    message.saturation = reader.double();
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 1)
                                        break;
                                    message.sharpness = reader.double();
                                    continue;
                                }
                            case 5: {
                                    if (wireType !== 1)
                                        break;
                                    message.highlight = reader.double();
                                    continue;
                                }
                            case 6: {
                                    if (wireType !== 1)
                                        break;
                                    message.shadow = reader.double();
                                    continue;
                                }
                            case 7: {
                                    if (wireType !== 1)
                                        break;
                                    message.temperature = reader.double();
                                    continue;
                                }
                            case 8: {
                                    if (wireType !== 1)
                                        break;
                                    message.tint = reader.double();
                                    continue;
                                }
                            case 9: {
                                    if (wireType !== 1)
                                        break;
                                    message.fading = reader.double();
                                    continue;
                                }
                            case 10: {
                                    if (wireType !== 1)
                                        break;
                                    message.vignette = reader.double();
                                    continue;
                                }
                            case 11: {
                                    if (wireType !== 1)
                                        break;
                                    message.noise = reader.double();
                                    continue;
                                }
                            case 12: {
                                    if (wireType !== 1)
                                        break;
                                    message.vibrance = reader.double();
                                    continue;
                                }
                            case 13: {
                                    if (wireType !== 1)
                                        break;
                                    message.exposure = reader.double();
                                    continue;
                                }
                            case 14: {
                                    if (wireType !== 1)
                                        break;
                                    message.temperature2 = reader.double();
                                    continue;
                                }
                            case 15: {
                                    if (wireType !== 1)
                                        break;
                                    message.tint2 = reader.double();
                                    continue;
                                }
                            case 16: {
                                    if (wireType !== 2)
                                        break;
                                    message.hsl = $root.vesk.bm.draft.model.HSL.decode(reader, reader.size(), $undefined, _depth + 1, message.hsl);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    EffectBasicAdjustValues.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.brightness != null && $Object.hasOwnProperty.call(message, "brightness"))
                            if (typeof message.brightness !== "number")
                                return "brightness: number expected";
                        if (message.contrast != null && $Object.hasOwnProperty.call(message, "contrast"))
                            if (typeof message.contrast !== "number")
                                return "contrast: number expected";
                        if (message.saturation != null && $Object.hasOwnProperty.call(message, "saturation"))
                            if (typeof message.saturation !== "number")
                                return "saturation: number expected";
                        if (message.sharpness != null && $Object.hasOwnProperty.call(message, "sharpness"))
                            if (typeof message.sharpness !== "number")
                                return "sharpness: number expected";
                        if (message.highlight != null && $Object.hasOwnProperty.call(message, "highlight"))
                            if (typeof message.highlight !== "number")
                                return "highlight: number expected";
                        if (message.shadow != null && $Object.hasOwnProperty.call(message, "shadow"))
                            if (typeof message.shadow !== "number")
                                return "shadow: number expected";
                        if (message.temperature != null && $Object.hasOwnProperty.call(message, "temperature"))
                            if (typeof message.temperature !== "number")
                                return "temperature: number expected";
                        if (message.tint != null && $Object.hasOwnProperty.call(message, "tint"))
                            if (typeof message.tint !== "number")
                                return "tint: number expected";
                        if (message.fading != null && $Object.hasOwnProperty.call(message, "fading"))
                            if (typeof message.fading !== "number")
                                return "fading: number expected";
                        if (message.vignette != null && $Object.hasOwnProperty.call(message, "vignette"))
                            if (typeof message.vignette !== "number")
                                return "vignette: number expected";
                        if (message.noise != null && $Object.hasOwnProperty.call(message, "noise"))
                            if (typeof message.noise !== "number")
                                return "noise: number expected";
                        if (message.vibrance != null && $Object.hasOwnProperty.call(message, "vibrance"))
                            if (typeof message.vibrance !== "number")
                                return "vibrance: number expected";
                        if (message.exposure != null && $Object.hasOwnProperty.call(message, "exposure"))
                            if (typeof message.exposure !== "number")
                                return "exposure: number expected";
                        if (message.temperature2 != null && $Object.hasOwnProperty.call(message, "temperature2"))
                            if (typeof message.temperature2 !== "number")
                                return "temperature2: number expected";
                        if (message.tint2 != null && $Object.hasOwnProperty.call(message, "tint2"))
                            if (typeof message.tint2 !== "number")
                                return "tint2: number expected";
                        if (message.hsl != null && $Object.hasOwnProperty.call(message, "hsl")) {
                            let error = $root.vesk.bm.draft.model.HSL.verify(message.hsl, _depth + 1);
                            if (error)
                                return "hsl." + error;
                        }
                        return null;
                    };

                    return EffectBasicAdjustValues;
                })();

                model.HSL = (function() {

                    const HSL = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    HSL.prototype.red = $undefined;
                    HSL.prototype.orange = $undefined;
                    HSL.prototype.yellow = $undefined;
                    HSL.prototype.blue = $undefined;
                    HSL.prototype.green = $undefined;
                    HSL.prototype.purple = $undefined;

                    HSL.create = function(properties) {
                        return new HSL(properties);
                    };

                    HSL.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.red != null && $Object.hasOwnProperty.call(message, "red"))
                            $root.vesk.bm.draft.model.HSLValues.encode(message.red, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.orange != null && $Object.hasOwnProperty.call(message, "orange"))
                            $root.vesk.bm.draft.model.HSLValues.encode(message.orange, writer.uint32(18).fork(), _depth + 1).ldelim();
                        if (message.yellow != null && $Object.hasOwnProperty.call(message, "yellow"))
                            $root.vesk.bm.draft.model.HSLValues.encode(message.yellow, writer.uint32(26).fork(), _depth + 1).ldelim();
                        if (message.blue != null && $Object.hasOwnProperty.call(message, "blue"))
                            $root.vesk.bm.draft.model.HSLValues.encode(message.blue, writer.uint32(34).fork(), _depth + 1).ldelim();
                        if (message.green != null && $Object.hasOwnProperty.call(message, "green"))
                            $root.vesk.bm.draft.model.HSLValues.encode(message.green, writer.uint32(42).fork(), _depth + 1).ldelim();
                        if (message.purple != null && $Object.hasOwnProperty.call(message, "purple"))
                            $root.vesk.bm.draft.model.HSLValues.encode(message.purple, writer.uint32(50).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    HSL.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.red = $root.vesk.bm.draft.model.HSLValues.decode(reader, reader.size(), $undefined, _depth + 1, message.red);
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    message.orange = $root.vesk.bm.draft.model.HSLValues.decode(reader, reader.size(), $undefined, _depth + 1, message.orange);
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 2)
                                        break;
                                    message.yellow = $root.vesk.bm.draft.model.HSLValues.decode(reader, reader.size(), $undefined, _depth + 1, message.yellow);
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 2)
                                        break;
                                    message.blue = $root.vesk.bm.draft.model.HSLValues.decode(reader, reader.size(), $undefined, _depth + 1, message.blue);
                                    continue;
                                }
                            case 5: {
                                    if (wireType !== 2)
                                        break;
                                    message.green = $root.vesk.bm.draft.model.HSLValues.decode(reader, reader.size(), $undefined, _depth + 1, message.green);
                                    continue;
                                }
                            case 6: {
                                    if (wireType !== 2)
                                        break;
                                    message.purple = $root.vesk.bm.draft.model.HSLValues.decode(reader, reader.size(), $undefined, _depth + 1, message.purple);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    HSL.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.red != null && $Object.hasOwnProperty.call(message, "red")) {
                            let error = $root.vesk.bm.draft.model.HSLValues.verify(message.red, _depth + 1);
                            if (error)
                                return "red." + error;
                        }
                        if (message.orange != null && $Object.hasOwnProperty.call(message, "orange")) {
                            let error = $root.vesk.bm.draft.model.HSLValues.verify(message.orange, _depth + 1);
                            if (error)
                                return "orange." + error;
                        }
                        if (message.yellow != null && $Object.hasOwnProperty.call(message, "yellow")) {
                            let error = $root.vesk.bm.draft.model.HSLValues.verify(message.yellow, _depth + 1);
                            if (error)
                                return "yellow." + error;
                        }
                        if (message.blue != null && $Object.hasOwnProperty.call(message, "blue")) {
                            let error = $root.vesk.bm.draft.model.HSLValues.verify(message.blue, _depth + 1);
                            if (error)
                                return "blue." + error;
                        }
                        if (message.green != null && $Object.hasOwnProperty.call(message, "green")) {
                            let error = $root.vesk.bm.draft.model.HSLValues.verify(message.green, _depth + 1);
                            if (error)
                                return "green." + error;
                        }
                        if (message.purple != null && $Object.hasOwnProperty.call(message, "purple")) {
                            let error = $root.vesk.bm.draft.model.HSLValues.verify(message.purple, _depth + 1);
                            if (error)
                                return "purple." + error;
                        }
                        return null;
                    };

                    return HSL;
                })();

                model.HSLValues = (function() {

                    const HSLValues = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    HSLValues.prototype.hue = 0;
                    HSLValues.prototype.saturation = 0;
                    HSLValues.prototype.lightness = 0;

                    HSLValues.create = function(properties) {
                        return new HSLValues(properties);
                    };

                    HSLValues.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.hue != null && $Object.hasOwnProperty.call(message, "hue"))
                            writer.uint32(9).double(message.hue);
                        if (message.saturation != null && $Object.hasOwnProperty.call(message, "saturation"))
                            writer.uint32(17).double(message.saturation);
                        if (message.lightness != null && $Object.hasOwnProperty.call(message, "lightness"))
                            writer.uint32(25).double(message.lightness);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    HSLValues.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 1)
                                        break;
                                    message.hue = reader.double();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 1)
                                        break;
                                    message.saturation = reader.double();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 1)
                                        break;
                                    message.lightness = reader.double();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    HSLValues.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.hue != null && $Object.hasOwnProperty.call(message, "hue"))
                            if (typeof message.hue !== "number")
                                return "hue: number expected";
                        if (message.saturation != null && $Object.hasOwnProperty.call(message, "saturation"))
                            if (typeof message.saturation !== "number")
                                return "saturation: number expected";
                        if (message.lightness != null && $Object.hasOwnProperty.call(message, "lightness"))
                            if (typeof message.lightness !== "number")
                                return "lightness: number expected";
                        return null;
                    };

                    return HSLValues;
                })();

                model.CurvePoints = (function() {

                    const CurvePoints = function (properties) {
                        this.rgbPoints = [];
                        this.bluePoints = [];
                        this.redPoints = [];
                        this.greenPoints = [];
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    CurvePoints.prototype.rgbPoints = $util.emptyArray;
                    CurvePoints.prototype.bluePoints = $util.emptyArray;
                    CurvePoints.prototype.redPoints = $util.emptyArray;
                    CurvePoints.prototype.greenPoints = $util.emptyArray;

                    CurvePoints.create = function(properties) {
                        return new CurvePoints(properties);
                    };

                    CurvePoints.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.rgbPoints != null && message.rgbPoints.length)
                            for (let i = 0; i < message.rgbPoints.length; ++i)
                                $root.vesk.bm.draft.model.CurvePoint.encode(message.rgbPoints[i], writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.bluePoints != null && message.bluePoints.length)
                            for (let i = 0; i < message.bluePoints.length; ++i)
                                $root.vesk.bm.draft.model.CurvePoint.encode(message.bluePoints[i], writer.uint32(18).fork(), _depth + 1).ldelim();
                        if (message.redPoints != null && message.redPoints.length)
                            for (let i = 0; i < message.redPoints.length; ++i)
                                $root.vesk.bm.draft.model.CurvePoint.encode(message.redPoints[i], writer.uint32(26).fork(), _depth + 1).ldelim();
                        if (message.greenPoints != null && message.greenPoints.length)
                            for (let i = 0; i < message.greenPoints.length; ++i)
                                $root.vesk.bm.draft.model.CurvePoint.encode(message.greenPoints[i], writer.uint32(34).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    CurvePoints.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.rgbPoints && message.rgbPoints.length))
                                        message.rgbPoints = [];
                                    message.rgbPoints.push($root.vesk.bm.draft.model.CurvePoint.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.bluePoints && message.bluePoints.length))
                                        message.bluePoints = [];
                                    message.bluePoints.push($root.vesk.bm.draft.model.CurvePoint.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.redPoints && message.redPoints.length))
                                        message.redPoints = [];
                                    message.redPoints.push($root.vesk.bm.draft.model.CurvePoint.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.greenPoints && message.greenPoints.length))
                                        message.greenPoints = [];
                                    message.greenPoints.push($root.vesk.bm.draft.model.CurvePoint.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    CurvePoints.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.rgbPoints != null && $Object.hasOwnProperty.call(message, "rgbPoints")) {
                            if (!$Array.isArray(message.rgbPoints))
                                return "rgbPoints: array expected";
                            for (let i = 0; i < message.rgbPoints.length; ++i) {
                                let error = $root.vesk.bm.draft.model.CurvePoint.verify(message.rgbPoints[i], _depth + 1);
                                if (error)
                                    return "rgbPoints." + error;
                            }
                        }
                        if (message.bluePoints != null && $Object.hasOwnProperty.call(message, "bluePoints")) {
                            if (!$Array.isArray(message.bluePoints))
                                return "bluePoints: array expected";
                            for (let i = 0; i < message.bluePoints.length; ++i) {
                                let error = $root.vesk.bm.draft.model.CurvePoint.verify(message.bluePoints[i], _depth + 1);
                                if (error)
                                    return "bluePoints." + error;
                            }
                        }
                        if (message.redPoints != null && $Object.hasOwnProperty.call(message, "redPoints")) {
                            if (!$Array.isArray(message.redPoints))
                                return "redPoints: array expected";
                            for (let i = 0; i < message.redPoints.length; ++i) {
                                let error = $root.vesk.bm.draft.model.CurvePoint.verify(message.redPoints[i], _depth + 1);
                                if (error)
                                    return "redPoints." + error;
                            }
                        }
                        if (message.greenPoints != null && $Object.hasOwnProperty.call(message, "greenPoints")) {
                            if (!$Array.isArray(message.greenPoints))
                                return "greenPoints: array expected";
                            for (let i = 0; i < message.greenPoints.length; ++i) {
                                let error = $root.vesk.bm.draft.model.CurvePoint.verify(message.greenPoints[i], _depth + 1);
                                if (error)
                                    return "greenPoints." + error;
                            }
                        }
                        return null;
                    };

                    return CurvePoints;
                })();

                model.CurvePoint = (function() {

                    const CurvePoint = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    CurvePoint.prototype.x = 0;
                    CurvePoint.prototype.y = 0;

                    CurvePoint.create = function(properties) {
                        return new CurvePoint(properties);
                    };

                    CurvePoint.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.x != null && $Object.hasOwnProperty.call(message, "x"))
                            writer.uint32(9).double(message.x);
                        if (message.y != null && $Object.hasOwnProperty.call(message, "y"))
                            writer.uint32(17).double(message.y);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    CurvePoint.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 1)
                                        break;
                                    message.x = reader.double();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 1)
                                        break;
                                    message.y = reader.double();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    CurvePoint.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.x != null && $Object.hasOwnProperty.call(message, "x"))
                            if (typeof message.x !== "number")
                                return "x: number expected";
                        if (message.y != null && $Object.hasOwnProperty.call(message, "y"))
                            if (typeof message.y !== "number")
                                return "y: number expected";
                        return null;
                    };

                    return CurvePoint;
                })();

                model.CurveSpeed = (function() {

                    const CurveSpeed = function (properties) {
                        this.speedPoints = [];
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    CurveSpeed.prototype.speedPoints = $util.emptyArray;

                    CurveSpeed.create = function(properties) {
                        return new CurveSpeed(properties);
                    };

                    CurveSpeed.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.speedPoints != null && message.speedPoints.length)
                            for (let i = 0; i < message.speedPoints.length; ++i)
                                $root.vesk.bm.draft.model.SpeedPoint.encode(message.speedPoints[i], writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    CurveSpeed.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    if (!(message.speedPoints && message.speedPoints.length))
                                        message.speedPoints = [];
                                    message.speedPoints.push($root.vesk.bm.draft.model.SpeedPoint.decode(reader, reader.size(), $undefined, _depth + 1));
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    CurveSpeed.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.speedPoints != null && $Object.hasOwnProperty.call(message, "speedPoints")) {
                            if (!$Array.isArray(message.speedPoints))
                                return "speedPoints: array expected";
                            for (let i = 0; i < message.speedPoints.length; ++i) {
                                let error = $root.vesk.bm.draft.model.SpeedPoint.verify(message.speedPoints[i], _depth + 1);
                                if (error)
                                    return "speedPoints." + error;
                            }
                        }
                        return null;
                    };

                    return CurveSpeed;
                })();

                model.SpeedPoint = (function() {

                    const SpeedPoint = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    SpeedPoint.prototype.x = 0;
                    SpeedPoint.prototype.y = 0;

                    SpeedPoint.create = function(properties) {
                        return new SpeedPoint(properties);
                    };

                    SpeedPoint.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.x != null && $Object.hasOwnProperty.call(message, "x"))
                            writer.uint32(9).double(message.x);
                        if (message.y != null && $Object.hasOwnProperty.call(message, "y"))
                            writer.uint32(17).double(message.y);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    SpeedPoint.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 1)
                                        break;
                                    message.x = reader.double();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 1)
                                        break;
                                    message.y = reader.double();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    SpeedPoint.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.x != null && $Object.hasOwnProperty.call(message, "x"))
                            if (typeof message.x !== "number")
                                return "x: number expected";
                        if (message.y != null && $Object.hasOwnProperty.call(message, "y"))
                            if (typeof message.y !== "number")
                                return "y: number expected";
                        return null;
                    };

                    return SpeedPoint;
                })();

                model.PaddingAreaOptions = (function() {

                    const PaddingAreaOptions = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    PaddingAreaOptions.prototype.currentType = 0;
                    PaddingAreaOptions.prototype.color = $undefined;
                    PaddingAreaOptions.prototype.currentFrameBlurOptions = $undefined;
                    PaddingAreaOptions.prototype.image = $undefined;
                    PaddingAreaOptions.prototype.pattern = $undefined;

                    PaddingAreaOptions.create = function(properties) {
                        return new PaddingAreaOptions(properties);
                    };

                    PaddingAreaOptions.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.currentType != null && $Object.hasOwnProperty.call(message, "currentType"))
                            writer.uint32(8).int32(message.currentType);
                        if (message.color != null && $Object.hasOwnProperty.call(message, "color"))
                            $root.vesk.bm.draft.model.Color.encode(message.color, writer.uint32(18).fork(), _depth + 1).ldelim();
                        if (message.currentFrameBlurOptions != null && $Object.hasOwnProperty.call(message, "currentFrameBlurOptions"))
                            $root.vesk.bm.draft.model.BlurOptions.encode(message.currentFrameBlurOptions, writer.uint32(26).fork(), _depth + 1).ldelim();
                        if (message.image != null && $Object.hasOwnProperty.call(message, "image"))
                            $root.vesk.bm.draft.model.PaddingAreaImageOptions.encode(message.image, writer.uint32(34).fork(), _depth + 1).ldelim();
                        if (message.pattern != null && $Object.hasOwnProperty.call(message, "pattern"))
                            $root.vesk.bm.draft.model.PaddingAreaImageOptions.encode(message.pattern, writer.uint32(42).fork(), _depth + 1).ldelim();
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    PaddingAreaOptions.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message, value;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 0)
                                        break;
                                    value = reader.int32();
                                    if ($root.vesk.bm.draft.model.PaddingAreaOptionsType[value] !== $undefined)
                                        message.currentType = value;
                                    else if (!reader.discardUnknown) {
                                        $util.makeProp(message, "$unknowns", false);
                                        (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                                    }
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    message.color = $root.vesk.bm.draft.model.Color.decode(reader, reader.size(), $undefined, _depth + 1, message.color);
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 2)
                                        break;
                                    message.currentFrameBlurOptions = $root.vesk.bm.draft.model.BlurOptions.decode(reader, reader.size(), $undefined, _depth + 1, message.currentFrameBlurOptions);
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 2)
                                        break;
                                    message.image = $root.vesk.bm.draft.model.PaddingAreaImageOptions.decode(reader, reader.size(), $undefined, _depth + 1, message.image);
                                    continue;
                                }
                            case 5: {
                                    if (wireType !== 2)
                                        break;
                                    message.pattern = $root.vesk.bm.draft.model.PaddingAreaImageOptions.decode(reader, reader.size(), $undefined, _depth + 1, message.pattern);
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    PaddingAreaOptions.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.currentType != null && $Object.hasOwnProperty.call(message, "currentType"))
                            switch (message.currentType) {
                            default:
                                return "currentType: enum value expected";
                            case 0:
                            case 1:
                            case 2:
                            case 3:
                                break;
                            }
                        if (message.color != null && $Object.hasOwnProperty.call(message, "color")) {
                            let error = $root.vesk.bm.draft.model.Color.verify(message.color, _depth + 1);
                            if (error)
                                return "color." + error;
                        }
                        if (message.currentFrameBlurOptions != null && $Object.hasOwnProperty.call(message, "currentFrameBlurOptions")) {
                            let error = $root.vesk.bm.draft.model.BlurOptions.verify(message.currentFrameBlurOptions, _depth + 1);
                            if (error)
                                return "currentFrameBlurOptions." + error;
                        }
                        if (message.image != null && $Object.hasOwnProperty.call(message, "image")) {
                            let error = $root.vesk.bm.draft.model.PaddingAreaImageOptions.verify(message.image, _depth + 1);
                            if (error)
                                return "image." + error;
                        }
                        if (message.pattern != null && $Object.hasOwnProperty.call(message, "pattern")) {
                            let error = $root.vesk.bm.draft.model.PaddingAreaImageOptions.verify(message.pattern, _depth + 1);
                            if (error)
                                return "pattern." + error;
                        }
                        return null;
                    };

                    return PaddingAreaOptions;
                })();

                model.PaddingAreaImageOptions = (function() {

                    const PaddingAreaImageOptions = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    PaddingAreaImageOptions.prototype.positioningMethod = 0;
                    PaddingAreaImageOptions.prototype.blurOptions = $undefined;
                    PaddingAreaImageOptions.prototype.path = "";

                    PaddingAreaImageOptions.create = function(properties) {
                        return new PaddingAreaImageOptions(properties);
                    };

                    PaddingAreaImageOptions.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.positioningMethod != null && $Object.hasOwnProperty.call(message, "positioningMethod"))
                            writer.uint32(8).int32(message.positioningMethod);
                        if (message.blurOptions != null && $Object.hasOwnProperty.call(message, "blurOptions"))
                            $root.vesk.bm.draft.model.BlurOptions.encode(message.blurOptions, writer.uint32(18).fork(), _depth + 1).ldelim();
                        if (message.path != null && $Object.hasOwnProperty.call(message, "path"))
                            writer.uint32(26).string(message.path);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    PaddingAreaImageOptions.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 0)
                                        break;
                                    message.positioningMethod = reader.int32();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    message.blurOptions = $root.vesk.bm.draft.model.BlurOptions.decode(reader, reader.size(), $undefined, _depth + 1, message.blurOptions);
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 2)
                                        break;
                                    message.path = reader.string();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    PaddingAreaImageOptions.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.positioningMethod != null && $Object.hasOwnProperty.call(message, "positioningMethod"))
                            if (!$protobuf.isInt32(message.positioningMethod))
                                return "positioningMethod: integer expected";
                        if (message.blurOptions != null && $Object.hasOwnProperty.call(message, "blurOptions")) {
                            let error = $root.vesk.bm.draft.model.BlurOptions.verify(message.blurOptions, _depth + 1);
                            if (error)
                                return "blurOptions." + error;
                        }
                        if (message.path != null && $Object.hasOwnProperty.call(message, "path"))
                            if (!$util.isString(message.path))
                                return "path: string expected";
                        return null;
                    };

                    return PaddingAreaImageOptions;
                })();

                model.BlurOptions = (function() {

                    const BlurOptions = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    BlurOptions.prototype.type = 0;
                    BlurOptions.prototype.gaussianBlurRadius = 0;
                    BlurOptions.prototype.blackAlpha = 0;

                    BlurOptions.create = function(properties) {
                        return new BlurOptions(properties);
                    };

                    BlurOptions.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.type != null && $Object.hasOwnProperty.call(message, "type"))
                            writer.uint32(8).int32(message.type);
                        if (message.gaussianBlurRadius != null && $Object.hasOwnProperty.call(message, "gaussianBlurRadius"))
                            writer.uint32(17).double(message.gaussianBlurRadius);
                        if (message.blackAlpha != null && $Object.hasOwnProperty.call(message, "blackAlpha"))
                            writer.uint32(25).double(message.blackAlpha);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    BlurOptions.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 0)
                                        break;
                                    message.type = reader.int32();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 1)
                                        break;
                                    message.gaussianBlurRadius = reader.double();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 1)
                                        break;
                                    message.blackAlpha = reader.double();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    BlurOptions.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.type != null && $Object.hasOwnProperty.call(message, "type"))
                            if (!$protobuf.isInt32(message.type))
                                return "type: integer expected";
                        if (message.gaussianBlurRadius != null && $Object.hasOwnProperty.call(message, "gaussianBlurRadius"))
                            if (typeof message.gaussianBlurRadius !== "number")
                                return "gaussianBlurRadius: number expected";
                        if (message.blackAlpha != null && $Object.hasOwnProperty.call(message, "blackAlpha"))
                            if (typeof message.blackAlpha !== "number")
                                return "blackAlpha: number expected";
                        return null;
                    };

                    return BlurOptions;
                })();

                model.Color = (function() {

                    const Color = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    Color.prototype.red = 0;
                    Color.prototype.green = 0;
                    Color.prototype.blue = 0;
                    Color.prototype.alpha = 0;

                    Color.create = function(properties) {
                        return new Color(properties);
                    };

                    Color.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.red != null && $Object.hasOwnProperty.call(message, "red"))
                            writer.uint32(9).double(message.red);
                        if (message.green != null && $Object.hasOwnProperty.call(message, "green"))
                            writer.uint32(17).double(message.green);
                        if (message.blue != null && $Object.hasOwnProperty.call(message, "blue"))
                            writer.uint32(25).double(message.blue);
                        if (message.alpha != null && $Object.hasOwnProperty.call(message, "alpha"))
                            writer.uint32(33).double(message.alpha);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    Color.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 1)
                                        break;
                                    message.red = reader.double();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 1)
                                        break;
                                    message.green = reader.double();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 1)
                                        break;
                                    message.blue = reader.double();
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 1)
                                        break;
                                    message.alpha = reader.double();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    Color.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.red != null && $Object.hasOwnProperty.call(message, "red"))
                            if (typeof message.red !== "number")
                                return "red: number expected";
                        if (message.green != null && $Object.hasOwnProperty.call(message, "green"))
                            if (typeof message.green !== "number")
                                return "green: number expected";
                        if (message.blue != null && $Object.hasOwnProperty.call(message, "blue"))
                            if (typeof message.blue !== "number")
                                return "blue: number expected";
                        if (message.alpha != null && $Object.hasOwnProperty.call(message, "alpha"))
                            if (typeof message.alpha !== "number")
                                return "alpha: number expected";
                        return null;
                    };

                    return Color;
                })();

                model.TransitionParam = (function() {

                    const TransitionParam = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    TransitionParam.prototype.isOverlayDuration = false;
                    TransitionParam.prototype.duration = 0;

                    TransitionParam.create = function(properties) {
                        return new TransitionParam(properties);
                    };

                    TransitionParam.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.isOverlayDuration != null && $Object.hasOwnProperty.call(message, "isOverlayDuration"))
                            writer.uint32(8).bool(message.isOverlayDuration);
                        if (message.duration != null && $Object.hasOwnProperty.call(message, "duration"))
                            writer.uint32(17).double(message.duration);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    TransitionParam.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 0)
                                        break;
                                    message.isOverlayDuration = reader.bool();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 1)
                                        break;
                                    message.duration = reader.double();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    TransitionParam.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.isOverlayDuration != null && $Object.hasOwnProperty.call(message, "isOverlayDuration"))
                            if (typeof message.isOverlayDuration !== "boolean")
                                return "isOverlayDuration: boolean expected";
                        if (message.duration != null && $Object.hasOwnProperty.call(message, "duration"))
                            if (typeof message.duration !== "number")
                                return "duration: number expected";
                        return null;
                    };

                    return TransitionParam;
                })();

                model.VideoEffectModel = (function() {

                    const VideoEffectModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    VideoEffectModel.prototype.base = $undefined;
                    VideoEffectModel.prototype.resID = "";
                    VideoEffectModel.prototype.name = "";
                    VideoEffectModel.prototype.bindTrackId = $util.Long ? $util.Long.fromBits(0,0,false) : 0;

                    VideoEffectModel.create = function(properties) {
                        return new VideoEffectModel(properties);
                    };

                    VideoEffectModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.VideoAssetModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.resID != null && $Object.hasOwnProperty.call(message, "resID"))
                            writer.uint32(18).string(message.resID);
                        if (message.name != null && $Object.hasOwnProperty.call(message, "name"))
                            writer.uint32(26).string(message.name);
                        if (message.bindTrackId != null && $Object.hasOwnProperty.call(message, "bindTrackId"))
                            writer.uint32(32).int64(message.bindTrackId);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    VideoEffectModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.VideoAssetModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    message.resID = reader.string();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 2)
                                        break;
                                    message.name = reader.string();
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 0)
                                        break;
                                    message.bindTrackId = reader.int64();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    VideoEffectModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.VideoAssetModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        if (message.resID != null && $Object.hasOwnProperty.call(message, "resID"))
                            if (!$util.isString(message.resID))
                                return "resID: string expected";
                        if (message.name != null && $Object.hasOwnProperty.call(message, "name"))
                            if (!$util.isString(message.name))
                                return "name: string expected";
                        if (message.bindTrackId != null && $Object.hasOwnProperty.call(message, "bindTrackId"))
                            if (!$protobuf.isInt64(message.bindTrackId))
                                return "bindTrackId: integer expected";
                        return null;
                    };

                    return VideoEffectModel;
                })();

                model.CompoundEffectModel = (function() {

                    const CompoundEffectModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    CompoundEffectModel.prototype.base = $undefined;
                    CompoundEffectModel.prototype.videoFilterModel = $undefined;
                    CompoundEffectModel.prototype.keyFrameEnable = false;

                    CompoundEffectModel.create = function(properties) {
                        return new CompoundEffectModel(properties);
                    };

                    CompoundEffectModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base"))
                            $root.vesk.bm.draft.model.VideoAssetModel.encode(message.base, writer.uint32(10).fork(), _depth + 1).ldelim();
                        if (message.videoFilterModel != null && $Object.hasOwnProperty.call(message, "videoFilterModel"))
                            $root.vesk.bm.draft.model.VideoFilterModel.encode(message.videoFilterModel, writer.uint32(18).fork(), _depth + 1).ldelim();
                        if (message.keyFrameEnable != null && $Object.hasOwnProperty.call(message, "keyFrameEnable"))
                            writer.uint32(24).bool(message.keyFrameEnable);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    CompoundEffectModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.base = $root.vesk.bm.draft.model.VideoAssetModel.decode(reader, reader.size(), $undefined, _depth + 1, message.base);
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    message.videoFilterModel = $root.vesk.bm.draft.model.VideoFilterModel.decode(reader, reader.size(), $undefined, _depth + 1, message.videoFilterModel);
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 0)
                                        break;
                                    message.keyFrameEnable = reader.bool();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    CompoundEffectModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.base != null && $Object.hasOwnProperty.call(message, "base")) {
                            let error = $root.vesk.bm.draft.model.VideoAssetModel.verify(message.base, _depth + 1);
                            if (error)
                                return "base." + error;
                        }
                        if (message.videoFilterModel != null && $Object.hasOwnProperty.call(message, "videoFilterModel")) {
                            let error = $root.vesk.bm.draft.model.VideoFilterModel.verify(message.videoFilterModel, _depth + 1);
                            if (error)
                                return "videoFilterModel." + error;
                        }
                        if (message.keyFrameEnable != null && $Object.hasOwnProperty.call(message, "keyFrameEnable"))
                            if (typeof message.keyFrameEnable !== "boolean")
                                return "keyFrameEnable: boolean expected";
                        return null;
                    };

                    return CompoundEffectModel;
                })();

                model.VideoFilterModel = (function() {

                    const VideoFilterModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    VideoFilterModel.prototype.type = 0;
                    VideoFilterModel.prototype.filterType = 0;
                    VideoFilterModel.prototype.filterId = "";
                    VideoFilterModel.prototype.intensity = 0;
                    VideoFilterModel.prototype.name = "";

                    VideoFilterModel.create = function(properties) {
                        return new VideoFilterModel(properties);
                    };

                    VideoFilterModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.type != null && $Object.hasOwnProperty.call(message, "type"))
                            writer.uint32(8).int32(message.type);
                        if (message.filterType != null && $Object.hasOwnProperty.call(message, "filterType"))
                            writer.uint32(16).int32(message.filterType);
                        if (message.filterId != null && $Object.hasOwnProperty.call(message, "filterId"))
                            writer.uint32(26).string(message.filterId);
                        if (message.intensity != null && $Object.hasOwnProperty.call(message, "intensity"))
                            writer.uint32(33).double(message.intensity);
                        if (message.name != null && $Object.hasOwnProperty.call(message, "name"))
                            writer.uint32(42).string(message.name);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    VideoFilterModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message, value;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 0)
                                        break;
                                    message.type = reader.int32();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 0)
                                        break;
                                    value = reader.int32();
                                    if ($root.vesk.bm.draft.model.FilterType[value] !== $undefined)
                                        message.filterType = value;
                                    else if (!reader.discardUnknown) {
                                        $util.makeProp(message, "$unknowns", false);
                                        (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                                    }
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 2)
                                        break;
                                    message.filterId = reader.string();
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 1)
                                        break;
                                    message.intensity = reader.double();
                                    continue;
                                }
                            case 5: {
                                    if (wireType !== 2)
                                        break;
                                    message.name = reader.string();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    VideoFilterModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.type != null && $Object.hasOwnProperty.call(message, "type"))
                            if (!$protobuf.isInt32(message.type))
                                return "type: integer expected";
                        if (message.filterType != null && $Object.hasOwnProperty.call(message, "filterType"))
                            switch (message.filterType) {
                            default:
                                return "filterType: enum value expected";
                            case 0:
                            case 1:
                                break;
                            }
                        if (message.filterId != null && $Object.hasOwnProperty.call(message, "filterId"))
                            if (!$util.isString(message.filterId))
                                return "filterId: string expected";
                        if (message.intensity != null && $Object.hasOwnProperty.call(message, "intensity"))
                            if (typeof message.intensity !== "number")
                                return "intensity: number expected";
                        if (message.name != null && $Object.hasOwnProperty.call(message, "name"))
                            if (!$util.isString(message.name))
                                return "name: string expected";
                        return null;
                    };

                    return VideoFilterModel;
                })();

                model.Vec2f = (function() {

                    const Vec2f = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    Vec2f.prototype.x = 0;
                    Vec2f.prototype.y = 0;

                    Vec2f.create = function(properties) {
                        return new Vec2f(properties);
                    };

                    Vec2f.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.x != null && $Object.hasOwnProperty.call(message, "x"))
                            writer.uint32(9).double(message.x);
                        if (message.y != null && $Object.hasOwnProperty.call(message, "y"))
                            writer.uint32(17).double(message.y);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    Vec2f.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 1)
                                        break;
                                    message.x = reader.double();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 1)
                                        break;
                                    message.y = reader.double();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    Vec2f.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.x != null && $Object.hasOwnProperty.call(message, "x"))
                            if (typeof message.x !== "number")
                                return "x: number expected";
                        if (message.y != null && $Object.hasOwnProperty.call(message, "y"))
                            if (typeof message.y !== "number")
                                return "y: number expected";
                        return null;
                    };

                    return Vec2f;
                })();

                model.CropOptions = (function() {

                    const CropOptions = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    CropOptions.prototype.left = 0;
                    CropOptions.prototype.top = 0;
                    CropOptions.prototype.right = 0;
                    CropOptions.prototype.bottom = 0;

                    CropOptions.create = function(properties) {
                        return new CropOptions(properties);
                    };

                    CropOptions.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.left != null && $Object.hasOwnProperty.call(message, "left"))
                            writer.uint32(9).double(message.left);
                        if (message.top != null && $Object.hasOwnProperty.call(message, "top"))
                            writer.uint32(17).double(message.top);
                        if (message.right != null && $Object.hasOwnProperty.call(message, "right"))
                            writer.uint32(25).double(message.right);
                        if (message.bottom != null && $Object.hasOwnProperty.call(message, "bottom"))
                            writer.uint32(33).double(message.bottom);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    CropOptions.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 1)
                                        break;
                                    message.left = reader.double();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 1)
                                        break;
                                    message.top = reader.double();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 1)
                                        break;
                                    message.right = reader.double();
                                    continue;
                                }
                            case 4: {
                                    if (wireType !== 1)
                                        break;
                                    message.bottom = reader.double();
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    CropOptions.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.left != null && $Object.hasOwnProperty.call(message, "left"))
                            if (typeof message.left !== "number")
                                return "left: number expected";
                        if (message.top != null && $Object.hasOwnProperty.call(message, "top"))
                            if (typeof message.top !== "number")
                                return "top: number expected";
                        if (message.right != null && $Object.hasOwnProperty.call(message, "right"))
                            if (typeof message.right !== "number")
                                return "right: number expected";
                        if (message.bottom != null && $Object.hasOwnProperty.call(message, "bottom"))
                            if (typeof message.bottom !== "number")
                                return "bottom: number expected";
                        return null;
                    };

                    return CropOptions;
                })();

                model.TextResource = (function() {

                    const TextResource = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    TextResource.prototype.id = "";
                    TextResource.prototype.path = "";
                    TextResource.prototype.type = 0;

                    TextResource.create = function(properties) {
                        return new TextResource(properties);
                    };

                    TextResource.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.id != null && $Object.hasOwnProperty.call(message, "id"))
                            writer.uint32(10).string(message.id);
                        if (message.path != null && $Object.hasOwnProperty.call(message, "path"))
                            writer.uint32(18).string(message.path);
                        if (message.type != null && $Object.hasOwnProperty.call(message, "type"))
                            writer.uint32(24).int32(message.type);
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    TextResource.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message, value;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            let wireType = tag & 7;
                            switch (tag >>>= 3) {
                            case 1: {
                                    if (wireType !== 2)
                                        break;
                                    message.id = reader.string();
                                    continue;
                                }
                            case 2: {
                                    if (wireType !== 2)
                                        break;
                                    message.path = reader.string();
                                    continue;
                                }
                            case 3: {
                                    if (wireType !== 0)
                                        break;
                                    value = reader.int32();
                                    if ($root.vesk.bm.draft.model.ResourceType[value] !== $undefined)
                                        message.type = value;
                                    else if (!reader.discardUnknown) {
                                        $util.makeProp(message, "$unknowns", false);
                                        (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                                    }
                                    continue;
                                }
                            }
                            reader.skipType(wireType, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    TextResource.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        if (message.id != null && $Object.hasOwnProperty.call(message, "id"))
                            if (!$util.isString(message.id))
                                return "id: string expected";
                        if (message.path != null && $Object.hasOwnProperty.call(message, "path"))
                            if (!$util.isString(message.path))
                                return "path: string expected";
                        if (message.type != null && $Object.hasOwnProperty.call(message, "type"))
                            switch (message.type) {
                            default:
                                return "type: enum value expected";
                            case 0:
                            case 1:
                            case 2:
                            case 3:
                                break;
                            }
                        return null;
                    };

                    return TextResource;
                })();

                model.ReplaceableListModel = (function() {

                    const ReplaceableListModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    ReplaceableListModel.create = function(properties) {
                        return new ReplaceableListModel(properties);
                    };

                    ReplaceableListModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    ReplaceableListModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    ReplaceableListModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return ReplaceableListModel;
                })();

                model.ReplaceableAssetModel = (function() {

                    const ReplaceableAssetModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    ReplaceableAssetModel.create = function(properties) {
                        return new ReplaceableAssetModel(properties);
                    };

                    ReplaceableAssetModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    ReplaceableAssetModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    ReplaceableAssetModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return ReplaceableAssetModel;
                })();

                model.AdjustedProperty = (function() {

                    const AdjustedProperty = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    AdjustedProperty.create = function(properties) {
                        return new AdjustedProperty(properties);
                    };

                    AdjustedProperty.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    AdjustedProperty.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    AdjustedProperty.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return AdjustedProperty;
                })();

                model.VideoEffectParamModel = (function() {

                    const VideoEffectParamModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    VideoEffectParamModel.create = function(properties) {
                        return new VideoEffectParamModel(properties);
                    };

                    VideoEffectParamModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    VideoEffectParamModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    VideoEffectParamModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return VideoEffectParamModel;
                })();

                model.VideoEffectDurationModel = (function() {

                    const VideoEffectDurationModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    VideoEffectDurationModel.create = function(properties) {
                        return new VideoEffectDurationModel(properties);
                    };

                    VideoEffectDurationModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    VideoEffectDurationModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    VideoEffectDurationModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return VideoEffectDurationModel;
                })();

                model.AnimationInfoModel = (function() {

                    const AnimationInfoModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    AnimationInfoModel.create = function(properties) {
                        return new AnimationInfoModel(properties);
                    };

                    AnimationInfoModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    AnimationInfoModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    AnimationInfoModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return AnimationInfoModel;
                })();

                model.VideoSubAssetAnimationKeyFrame = (function() {

                    const VideoSubAssetAnimationKeyFrame = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    VideoSubAssetAnimationKeyFrame.create = function(properties) {
                        return new VideoSubAssetAnimationKeyFrame(properties);
                    };

                    VideoSubAssetAnimationKeyFrame.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    VideoSubAssetAnimationKeyFrame.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    VideoSubAssetAnimationKeyFrame.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return VideoSubAssetAnimationKeyFrame;
                })();

                model.AiImageExpansion = (function() {

                    const AiImageExpansion = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    AiImageExpansion.create = function(properties) {
                        return new AiImageExpansion(properties);
                    };

                    AiImageExpansion.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    AiImageExpansion.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    AiImageExpansion.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return AiImageExpansion;
                })();

                model.MREffectConfig = (function() {

                    const MREffectConfig = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    MREffectConfig.create = function(properties) {
                        return new MREffectConfig(properties);
                    };

                    MREffectConfig.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    MREffectConfig.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    MREffectConfig.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return MREffectConfig;
                })();

                model.VideoAdjustAssetModel = (function() {

                    const VideoAdjustAssetModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    VideoAdjustAssetModel.create = function(properties) {
                        return new VideoAdjustAssetModel(properties);
                    };

                    VideoAdjustAssetModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    VideoAdjustAssetModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    VideoAdjustAssetModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return VideoAdjustAssetModel;
                })();

                model.VideoFilterAssetModel = (function() {

                    const VideoFilterAssetModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    VideoFilterAssetModel.create = function(properties) {
                        return new VideoFilterAssetModel(properties);
                    };

                    VideoFilterAssetModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    VideoFilterAssetModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    VideoFilterAssetModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return VideoFilterAssetModel;
                })();

                model.AiExtraInfo = (function() {

                    const AiExtraInfo = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    AiExtraInfo.create = function(properties) {
                        return new AiExtraInfo(properties);
                    };

                    AiExtraInfo.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    AiExtraInfo.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    AiExtraInfo.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return AiExtraInfo;
                })();

                model.ChromaKeyConfig = (function() {

                    const ChromaKeyConfig = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    ChromaKeyConfig.create = function(properties) {
                        return new ChromaKeyConfig(properties);
                    };

                    ChromaKeyConfig.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    ChromaKeyConfig.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    ChromaKeyConfig.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return ChromaKeyConfig;
                })();

                model.AIAudioModel = (function() {

                    const AIAudioModel = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    AIAudioModel.create = function(properties) {
                        return new AIAudioModel(properties);
                    };

                    AIAudioModel.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    AIAudioModel.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    AIAudioModel.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return AIAudioModel;
                })();

                model.InputFileOptions = (function() {

                    const InputFileOptions = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    InputFileOptions.create = function(properties) {
                        return new InputFileOptions(properties);
                    };

                    InputFileOptions.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    InputFileOptions.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    InputFileOptions.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return InputFileOptions;
                })();

                model.AnimatedImageSlice = (function() {

                    const AnimatedImageSlice = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    AnimatedImageSlice.create = function(properties) {
                        return new AnimatedImageSlice(properties);
                    };

                    AnimatedImageSlice.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    AnimatedImageSlice.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    AnimatedImageSlice.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return AnimatedImageSlice;
                })();

                model.TimeMapKeyFrame = (function() {

                    const TimeMapKeyFrame = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    TimeMapKeyFrame.create = function(properties) {
                        return new TimeMapKeyFrame(properties);
                    };

                    TimeMapKeyFrame.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    TimeMapKeyFrame.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    TimeMapKeyFrame.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return TimeMapKeyFrame;
                })();

                model.Bazier = (function() {

                    const Bazier = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    Bazier.create = function(properties) {
                        return new Bazier(properties);
                    };

                    Bazier.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    Bazier.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    Bazier.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return Bazier;
                })();

                model.MVTemplateData = (function() {

                    const MVTemplateData = function (properties) {
                        if (properties)
                            for (let keys = $Object.keys(properties), i = 0; i < keys.length; ++i)
                                if (properties[keys[i]] != null && keys[i] !== "__proto__")
                                    this[keys[i]] = properties[keys[i]];
                    };

                    MVTemplateData.create = function(properties) {
                        return new MVTemplateData(properties);
                    };

                    MVTemplateData.encode = function (message, writer, _depth) {
                        if (!writer)
                            writer = $Writer.create();
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            throw $Error("max depth exceeded");
                        if (message.$unknowns != null && $Object.hasOwnProperty.call(message, "$unknowns"))
                            for (let i = 0; i < message.$unknowns.length; ++i)
                                writer.raw(message.$unknowns[i]);
                        return writer;
                    };

                    MVTemplateData.decode = function (reader, length, _end, _depth, _target) {
                        if (!(reader instanceof $Reader))
                            reader = $Reader.create(reader);
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $Reader.recursionLimit)
                            throw $Error("max depth exceeded");
                        let end, message;
                        if (length === $undefined)
                            end = reader.len;
                        else {
                            end = reader.pos + length;
                            if (end > reader.len)
                                throw $RangeError("index out of range");
                            length = reader.len;
                            reader.len = end;
                        }
                        message = _target || {};
                        while (reader.pos < end) {
                            let start = reader.pos;
                            let tag = reader.tag();
                            if (tag === _end) {
                                _end = $undefined;
                                break;
                            }
                            reader.skipType(tag & 7, _depth, tag);
                            if (!reader.discardUnknown) {
                                $util.makeProp(message, "$unknowns", false);
                                (message.$unknowns || (message.$unknowns = [])).push(reader.raw(start, reader.pos));
                            }
                        }
                        if (length !== $undefined) {
                            if (reader.pos !== end)
                                throw $RangeError("index out of range");
                            reader.len = length;
                        }
                        if (_end !== $undefined)
                            throw $Error("missing end group");
                        return message;
                    };

                    MVTemplateData.verify = function (message, _depth) {
                        if (typeof message !== "object" || message === null)
                            return "object expected";
                        if (_depth === $undefined)
                            _depth = 0;
                        if (_depth > $util.recursionLimit)
                            return "max depth exceeded";
                        return null;
                    };

                    return MVTemplateData;
                })();

                model.BMAssetMediaType = (function() {
                    const valuesById = $Object.create(null), values = $Object.create(valuesById);
                    values[valuesById[0] = "ASSET_MEDIA_TYPE_UNKNOWN"] = 0;
                    values[valuesById[1] = "ASSET_MEDIA_TYPE_VIDEO"] = 1;
                    values[valuesById[2] = "ASSET_MEDIA_TYPE_STATIC_IMAGE"] = 2;
                    return values;
                })();

                model.BMTemplateType = (function() {
                    const valuesById = $Object.create(null), values = $Object.create(valuesById);
                    values[valuesById[0] = "UNKNOWN"] = 0;
                    values[valuesById[1] = "MV"] = 1;
                    return values;
                })();

                model.MaskType = (function() {
                    const valuesById = $Object.create(null), values = $Object.create(valuesById);
                    values[valuesById[0] = "MASK_UNKNOWN"] = 0;
                    values[valuesById[1] = "MASK_SHAPE_LINE"] = 1;
                    values[valuesById[2] = "MASK_SHAPE_PARALLEL_LINE"] = 2;
                    values[valuesById[3] = "MASK_SHAPE_CIRCLE"] = 3;
                    values[valuesById[4] = "MASK_SHAPE_ROUND_RECT"] = 4;
                    values[valuesById[5] = "MASK_SHAPE_PATH"] = 5;
                    values[valuesById[6] = "MASK_IMAGE"] = 6;
                    values[valuesById[7] = "MASK_SHAPE_SDF"] = 7;
                    return values;
                })();

                model.EffectType = (function() {
                    const valuesById = $Object.create(null), values = $Object.create(valuesById);
                    values[valuesById[0] = "NORMAL_EFFECT"] = 0;
                    values[valuesById[1] = "VIDEO_TYPE_EFFECT"] = 1;
                    values[valuesById[2] = "HUMAN_TYPE_EFFECT"] = 2;
                    values[valuesById[3] = "OLD_MAGIC_TYPE_EFFECT"] = 3;
                    values[valuesById[4] = "MULTIPLE_ASSET_TYPE_EFFECT"] = 4;
                    values[valuesById[5] = "MIXED_REALITY_EFFECT"] = 5;
                    return values;
                })();

                model.ApplyOnObjectType = (function() {
                    const valuesById = $Object.create(null), values = $Object.create(valuesById);
                    values[valuesById[0] = "APPLY_ON_TRACK_AND_BG"] = 0;
                    values[valuesById[1] = "APPLY_ON_TRACK"] = 1;
                    values[valuesById[2] = "APPLY_ON_ALL"] = 2;
                    values[valuesById[3] = "APPLY_ON_SUB_TRACK"] = 3;
                    return values;
                })();

                model.ResourceType = (function() {
                    const valuesById = $Object.create(null), values = $Object.create(valuesById);
                    values[valuesById[0] = "NONE"] = 0;
                    values[valuesById[1] = "TEMPLATE"] = 1;
                    values[valuesById[2] = "FLOWER_WORD"] = 2;
                    values[valuesById[3] = "TEXT_BG"] = 3;
                    return values;
                })();

                model.TextType = (function() {
                    const valuesById = $Object.create(null), values = $Object.create(valuesById);
                    values[valuesById[0] = "DEFAULT_FONT"] = 0;
                    values[valuesById[1] = "REALTIME"] = 1;
                    values[valuesById[2] = "PRESET"] = 2;
                    return values;
                })();

                model.FilterType = (function() {
                    const valuesById = $Object.create(null), values = $Object.create(valuesById);
                    values[valuesById[0] = "FILTER_WITH_NORMAL"] = 0;
                    values[valuesById[1] = "FILTER_WITH_EFFECT"] = 1;
                    return values;
                })();

                model.FilterSource = (function() {
                    const valuesById = $Object.create(null), values = $Object.create(valuesById);
                    values[valuesById[0] = "FILTER_SOURCE_NORMAL"] = 0;
                    values[valuesById[1] = "FILTER_SOURCE_AI"] = 1;
                    return values;
                })();

                model.SourceType = (function() {
                    const valuesById = $Object.create(null), values = $Object.create(valuesById);
                    values[valuesById[0] = "SOURCE_HAND"] = 0;
                    values[valuesById[1] = "SOURCE_ORIGINAL"] = 1;
                    values[valuesById[2] = "SOURCE_MUSIC"] = 2;
                    values[valuesById[3] = "SOURCE_RECORD"] = 3;
                    values[valuesById[4] = "SOURCE_COMP_TEXT"] = 4;
                    values[valuesById[5] = "SOURCE_AI_GENERATE_TEXT"] = 5;
                    return values;
                })();

                model.AiJumpFromInfo = (function() {
                    const valuesById = $Object.create(null), values = $Object.create(valuesById);
                    values[valuesById[0] = "JUMP_FROM_NO_AI"] = 0;
                    values[valuesById[1] = "JUMP_FROM_TTV"] = 1;
                    values[valuesById[2] = "JUMP_FROM_AI_TEMPLATE"] = 2;
                    return values;
                })();

                model.AigcMaterialType = (function() {
                    const valuesById = $Object.create(null), values = $Object.create(valuesById);
                    values[valuesById[0] = "AIGC_VIDEO_EFFECT"] = 0;
                    values[valuesById[1] = "AIGC_CLOUD_EFFECT"] = 1;
                    return values;
                })();

                model.TrackType = (function() {
                    const valuesById = $Object.create(null), values = $Object.create(valuesById);
                    values[valuesById[0] = "TRACK_PIC_IN_PIC"] = 0;
                    values[valuesById[1] = "TRACK_AUDIO"] = 1;
                    values[valuesById[2] = "TRACK_VIDEO_EFFECT"] = 2;
                    values[valuesById[3] = "TRACK_TEXT_AND_STICKER"] = 3;
                    values[valuesById[4] = "TRACK_ADJUST_AND_FILTER"] = 4;
                    values[valuesById[5] = "TRACK_AUTO_PACKAGE"] = 5;
                    return values;
                })();

                model.PaddingAreaOptionsType = (function() {
                    const valuesById = $Object.create(null), values = $Object.create(valuesById);
                    values[valuesById[0] = "FRAME"] = 0;
                    values[valuesById[1] = "IMAGE"] = 1;
                    values[valuesById[2] = "PATTERN"] = 2;
                    values[valuesById[3] = "COLOR"] = 3;
                    return values;
                })();

                return model;
            })();

            return draft;
        })();

        return bm;
    })();

    return vesk;
})();

export const { BMVideoProjectModel, BMKeptLooks, Rational, BMHome, BMVideoTrackAssetModel, BMVideoAudioAssetModel, BMVideoAnimatedSubAssetModel, BMSubtitleStickerAssetModel, BMCompTextAssetModel, BMCompoundEffectModel, BMTextInfoModel, BMCompTextLayerInfoModel, BMCompTextInfoModel, BMTemplateModel, TimeRangeModel, VideoAssetModel, VideoTrackAssetModel, VideoAudioAssetModel, VideoAnimatedSubAssetModel, SubtitleStickerAssetModel, CompTextAssetModel, CompTextInfoModel, CompTextLayerInfoModel, TextInfoModel, TextModel, AutoWrap, Shift, Stroke, PropertyKeyFrame, AssetTransform, MaskOption, EffectBasicAdjustValues, HSL, HSLValues, CurvePoints, CurvePoint, CurveSpeed, SpeedPoint, PaddingAreaOptions, PaddingAreaImageOptions, BlurOptions, Color, TransitionParam, VideoEffectModel, CompoundEffectModel, VideoFilterModel, Vec2f, CropOptions, TextResource, ReplaceableListModel, ReplaceableAssetModel, AdjustedProperty, VideoEffectParamModel, VideoEffectDurationModel, AnimationInfoModel, VideoSubAssetAnimationKeyFrame, AiImageExpansion, MREffectConfig, VideoAdjustAssetModel, VideoFilterAssetModel, AiExtraInfo, ChromaKeyConfig, AIAudioModel, InputFileOptions, AnimatedImageSlice, TimeMapKeyFrame, Bazier, MVTemplateData, BMAssetMediaType, BMTemplateType, MaskType, EffectType, ApplyOnObjectType, ResourceType, TextType, FilterType, FilterSource, SourceType, AiJumpFromInfo, AigcMaterialType, TrackType, PaddingAreaOptionsType } = vesk.bm.draft.model;
