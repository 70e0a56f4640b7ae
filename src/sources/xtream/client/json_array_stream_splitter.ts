import { XtreamPayloadTooLarge } from './response_errors.ts';

const PIECE_BYTES = 1024 * 1024;
/** A larger one has no end, and would fill the memory. */
const MAX_OBJECT_BYTES = 16 * 1024 * 1024;

const QUOTE = 0x22;
const BACKSLASH = 0x5c;
const OPEN_BRACE = 0x7b;
const CLOSE_BRACE = 0x7d;
const OPEN_BRACKET = 0x5b;
const CLOSE_BRACKET = 0x5d;
const LESS_THAN = 0x3c;
/** Tab, line feed, carriage return, space, and the three bytes of a byte order mark. */
const BLANKS = new Set([0x09, 0x0a, 0x0d, 0x20, 0xef, 0xbb, 0xbf]);
const NONE = -1;
/** How an object begins that PHP wrote for a list with gaps: with the number of its first item. */
const NUMBERED = /^\{\s*"\d+"\s*:\s*$/;
const LONGEST_BEGINNING = 64;

const decoder = new TextDecoder();

/**
 * Cuts the bytes of a JSON array into shorter arrays of whole objects, as they arrive. It looks at
 * strings and brackets only, so it is much faster than whoever parses the pieces.
 */
export class JsonArrayStreamSplitter {
  /** The body turned out to be something else than an array. */
  looksLikeHtml = false;
  singleObject = false;
  /** That object, once it is whole. */
  singleObjectPiece: Uint8Array | undefined;
  inArray = false;
  arrayClosed = false;

  private sawFirstByte = false;
  private buffer = new Uint8Array();
  private length = 0;
  /** The next byte to look at; one further than the buffer when an escaped character is to come. */
  private at = 0;
  private pieceStart = NONE;
  private pieceEnd = NONE;
  private inString = false;
  /** The array is written as an object, whose end is its own. */
  private isNumbered = false;
  private objectDepth = 0;
  /** Arrays within the array, outside of its objects. */
  private arrayDepth = 0;

  constructor(
    private readonly emit: (piece: Uint8Array) => void,
    private readonly pieceBytes = PIECE_BYTES,
  ) {}

  /** Whatever follows says nothing more. */
  get done(): boolean {
    return this.looksLikeHtml || this.arrayClosed || this.singleObjectPiece !== undefined;
  }

  add(chunk: Uint8Array): void {
    if (this.done) return;
    this.append(chunk);
    if (!this.inArray && !this.singleObject) this.findBeginning();
    if (this.inArray || this.singleObject) this.scan();
    this.forgetScanned();
    if (this.length > MAX_OBJECT_BYTES) throw new XtreamPayloadTooLarge(MAX_OBJECT_BYTES);
  }

  private findBeginning(): void {
    for (; this.at < this.length; this.at++) {
      const byte = this.buffer[this.at]!;
      if (BLANKS.has(byte)) continue;
      if (!this.sawFirstByte) {
        this.sawFirstByte = true;
        this.looksLikeHtml = byte === LESS_THAN;
        this.singleObject = byte === OPEN_BRACE;
        if (this.looksLikeHtml || this.singleObject) return;
      }
      if (byte === OPEN_BRACKET) {
        this.inArray = true;
        this.at++;
        return;
      }
    }
  }

  private scan(): void {
    // Fields are slow in a loop over every byte.
    const { buffer, length } = this;
    let { at, inString, objectDepth } = this;
    while (at < length) {
      if (inString) {
        at = endOfPlainText(buffer, at, length);
        if (at === length) break;
        inString = buffer[at] === BACKSLASH;
        // The character behind a backslash says nothing, even if it is still to come.
        at += inString ? 2 : 1;
        continue;
      }
      const byte = buffer[at++];
      if (byte === QUOTE) {
        inString = true;
      } else if (byte === OPEN_BRACE) {
        if (objectDepth === 1 && this.singleObject && this.isNumberedUntil(at - 1)) objectDepth = 0;
        if (objectDepth++ === 0) this.openObject(at - 1);
      } else if (byte === CLOSE_BRACE && objectDepth > 0) {
        if (--objectDepth === 0) this.closeObject(at);
        if (this.singleObjectPiece) break;
      } else if (objectDepth === 0) {
        if (byte === OPEN_BRACKET) this.arrayDepth++;
        else if (byte === CLOSE_BRACKET || (byte === CLOSE_BRACE && this.isNumbered)) {
          this.closeArray();
        }
        if (this.arrayClosed) break;
      }
    }
    this.at = at;
    this.inString = inString;
    this.objectDepth = objectDepth;
  }

  /** Goes on with such an object as with an array. */
  private isNumberedUntil(end: number): boolean {
    if (end - this.pieceStart > LONGEST_BEGINNING) return false;
    this.isNumbered = NUMBERED.test(decoder.decode(this.buffer.subarray(this.pieceStart, end)));
    if (!this.isNumbered) return false;
    this.singleObject = false;
    this.inArray = true;
    this.pieceStart = NONE;
    return true;
  }

  private openObject(start: number): void {
    if (this.arrayDepth === 0 && this.pieceStart === NONE) this.pieceStart = start;
  }

  private closeObject(end: number): void {
    if (this.arrayDepth > 0) return;
    this.pieceEnd = end;
    if (this.singleObject) this.singleObjectPiece = this.takePiece();
    else if (end - this.pieceStart >= this.pieceBytes) this.emit(this.takePiece());
  }

  private closeArray(): void {
    if (this.arrayDepth > 0) {
      this.arrayDepth--;
      return;
    }
    this.arrayClosed = true;
    if (this.pieceEnd !== NONE) this.emit(this.takePiece());
  }

  private takePiece(): Uint8Array {
    const piece = new Uint8Array(this.pieceEnd - this.pieceStart + 2);
    piece[0] = OPEN_BRACKET;
    piece.set(this.buffer.subarray(this.pieceStart, this.pieceEnd), 1);
    piece[piece.length - 1] = CLOSE_BRACKET;
    this.pieceStart = NONE;
    this.pieceEnd = NONE;
    return piece;
  }

  private append(chunk: Uint8Array): void {
    const length = this.length + chunk.length;
    if (length > this.buffer.length) {
      const larger = new Uint8Array(Math.max(length, 2 * this.buffer.length));
      larger.set(this.buffer.subarray(0, this.length));
      this.buffer = larger;
    }
    this.buffer.set(chunk, this.length);
    this.length = length;
  }

  /** Keeps the bytes of the piece that is still growing. */
  private forgetScanned(): void {
    const kept = this.pieceStart === NONE ? this.length : this.pieceStart;
    if (kept === 0) return;
    this.buffer.copyWithin(0, kept, this.length);
    this.length -= kept;
    this.at -= kept;
    if (this.pieceStart !== NONE) this.pieceStart = 0;
    if (this.pieceEnd !== NONE) this.pieceEnd -= kept;
  }
}

function endOfPlainText(buffer: Uint8Array, start: number, length: number): number {
  let at = start;
  while (at < length && buffer[at] !== QUOTE && buffer[at] !== BACKSLASH) at++;
  return at;
}
