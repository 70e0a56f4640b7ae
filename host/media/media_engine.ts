console.log('host/media/media_engine.ts');
