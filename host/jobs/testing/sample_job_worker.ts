/*
 * As the script of a thread, it makes that thread answer calls for the sample jobs.
 */
import { serveJobs } from '../serve_jobs.ts';
import { sampleJobs } from './sample_jobs.ts';

serveJobs(sampleJobs);
