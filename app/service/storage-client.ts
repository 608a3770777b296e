import {
  AbortMultipartUploadCommand,
  CompleteMultipartUploadCommand,
  CreateMultipartUploadCommand,
  PutObjectCommand,
  S3Client,
  UploadPartCommand,
} from "@aws-sdk/client-s3";
import { ServiceErrorCode } from "#app/contract";
import { STORAGE_URL } from "../settings.ts";
import { LStorage } from "../storage.ts";
import { ServiceRefusal } from "./refusal.ts";

/** The smallest part that the protocol allows. */
const PART_SIZE = 5 * 1024 ** 2;
const PARTS_AT_ONCE = 4;

const client = new S3Client({
  endpoint: STORAGE_URL,
  region: "local",
  forcePathStyle: true,
  requestChecksumCalculation: "WHEN_REQUIRED",
  responseChecksumValidation: "WHEN_REQUIRED",
  // The storage knows the account by its bearer token, so the page holds no storage key.
  credentials: { accessKeyId: "", secretAccessKey: "" },
  signer: {
    async sign(request) {
      request.headers.authorization = `Bearer ${LStorage.getBearer() ?? ""}`;
      return request;
    },
  },
});

interface Place {
  Bucket: string;
  Key: string;
}

/** Rejects with an "AbortError" when the signal is aborted. */
export async function store(
  file: Blob,
  place: Place,
  signal: AbortSignal,
  onProgress: (percent: number) => void,
): Promise<void> {
  try {
    signal.throwIfAborted();
    const target = { ...place, ContentType: file.type || undefined };
    if (file.size > PART_SIZE) {
      await storeInParts(file, target, signal, onProgress);
    } else {
      await client.send(new PutObjectCommand({ ...target, Body: file }), { abortSignal: signal });
      onProgress(100);
    }
  } catch (error) {
    if (signal.aborted) throw new DOMException("Upload canceled", "AbortError");
    throw isStorageFull(error)
      ? new ServiceRefusal({ code: error.name, msg: error.message })
      : error;
  }
}

/** The storage names its refusals by the codes of its protocol, and this one by that of the service. */
function isStorageFull(error: unknown): error is Error & { name: "STORAGE_FULL" } {
  return error instanceof Error && error.name === ServiceErrorCode.STORAGE_FULL;
}

/**
 * Each part is a slice of the file, which the browser reads by itself. Bytes handed over by the page
 * would hold up its thread for every part.
 */
async function storeInParts(
  file: Blob,
  target: Place & { ContentType?: string },
  signal: AbortSignal,
  onProgress: (percent: number) => void,
): Promise<void> {
  const { Bucket, Key } = target;
  const { UploadId } = await client.send(new CreateMultipartUploadCommand(target));
  const upload = { Bucket, Key, UploadId };
  const failure = new AbortController();
  const abortSignal = AbortSignal.any([signal, failure.signal]);

  const Parts: { PartNumber: number; ETag?: string }[] = [];
  let begun = 0;
  let stored = 0;
  async function storeNextParts(): Promise<void> {
    while (begun * PART_SIZE < file.size) {
      const Body = file.slice(begun * PART_SIZE, (begun + 1) * PART_SIZE);
      begun += 1;
      const PartNumber = begun;
      const part = new UploadPartCommand({ ...upload, PartNumber, Body });
      const { ETag } = await client.send(part, { abortSignal });
      Parts.push({ PartNumber, ETag });
      stored += Body.size;
      onProgress((stored / file.size) * 100);
    }
  }

  const lanes = Array.from({ length: PARTS_AT_ONCE }, storeNextParts);
  try {
    await Promise.all(lanes);
    Parts.sort((a, b) => a.PartNumber - b.PartNumber);
    const whole = new CompleteMultipartUploadCommand({ ...upload, MultipartUpload: { Parts } });
    await client.send(whole, { abortSignal });
  } catch (error) {
    failure.abort();
    await Promise.allSettled(lanes);
    // Without a connection this fails too, and the first failure is the one to tell.
    await client.send(new AbortMultipartUploadCommand(upload)).catch(() => {});
    throw error;
  }
}
