declare module "virtual:text-pack" {
  const pack: import("./messages.ts").TextPack;
  export default pack;
}
